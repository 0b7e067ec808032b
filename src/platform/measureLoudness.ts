const frameMs = 50
/** What is so much quieter than the loudest moment is a pause. */
const pauseShare = 0.1

/** How loud a voice is while it speaks, pauses left out, and its highest sample; both from 0 to 1. */
export function measureLoudness(sound: Pick<AudioBuffer, 'sampleRate' | 'getChannelData'>) {
  const samples = sound.getChannelData(0)
  const frame = Math.round((frameMs / 1000) * sound.sampleRate)
  const powers: number[] = []
  let peak = 0
  for (let start = 0; start < samples.length; start += frame) {
    let power = 0
    const piece = samples.subarray(start, start + frame)
    for (const sample of piece) {
      power += sample * sample
      peak = Math.max(peak, Math.abs(sample))
    }
    powers.push(power / piece.length)
  }
  const loudest = Math.max(0, ...powers)
  const spoken = powers.filter((power) => power > loudest * pauseShare)
  const mean = spoken.reduce((sum, power) => sum + power, 0) / (spoken.length || 1)
  return { loudness: Math.sqrt(mean), peak }
}

/** The same for a long recording, which is decoded coarsely: loudness needs no high notes. */
export async function measureRecording(data: Blob): Promise<number> {
  const sound = await new OfflineAudioContext(1, 1, 8000).decodeAudioData(await data.arrayBuffer())
  return measureLoudness(sound).loudness
}
