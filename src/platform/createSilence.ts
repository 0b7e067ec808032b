/**
 * Builds a WAV file in memory: a 44-byte header, then one byte for each sample, so a count of
 * samples is also a count of bytes. Two seconds give 16,000.
 */
const samplesPerSecond = 8000

/** A sound of nothing. */
export function createSilence(seconds: number): Blob {
  const size = seconds * samplesPerSecond
  const header = new DataView(new ArrayBuffer(44))
  const writeText = (at: number, text: string) => {
    for (let index = 0; index < text.length; index++) header.setUint8(at + index, text.charCodeAt(index))
  }
  writeText(0, 'RIFF')
  // Counts what follows this field: the 44 header bytes less the first 8, plus the samples.
  header.setUint32(4, 36 + size, true)
  writeText(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true) // uncompressed
  header.setUint16(22, 1, true) // one channel
  header.setUint32(24, samplesPerSecond, true)
  header.setUint32(28, samplesPerSecond, true)
  header.setUint16(32, 1, true)
  header.setUint16(34, 8, true) // bits, of which 128 is the middle
  writeText(36, 'data')
  header.setUint32(40, size, true)
  return new Blob([header, new Uint8Array(size).fill(128)], { type: 'audio/wav' })
}
