/** No high notes are needed, and a coarse sound is quickly searched. */
const sampleRate = 8000
/** Longer files are no samples of a voice: they would take the phone's memory. */
const largestBytes = 20 * 1024 * 1024
const frame = 512
/** Vibrations a second, between a deep man and a child. */
const [lowest, highest] = [65, 400]
/** How alike two periods of a voice are; noise and pauses are less. */
const likeness = 0.8

/** How many vibrations a second a voice has, taken from the middle of all its moments. Nothing when none is heard. */
export function findPitch(samples: Float32Array): number | undefined {
  const pitches: number[] = []
  for (let start = 0; start + 2 * frame <= samples.length; start += frame) {
    const lag = findPeriod(samples.subarray(start, start + 2 * frame))
    if (lag) pitches.push(sampleRate / lag)
  }
  return pitches.sort((one, other) => one - other)[Math.floor(pitches.length / 2)]
}

/** The shortest shift after which the sound looks as before. */
function findPeriod(samples: Float32Array): number | undefined {
  const scores: number[] = []
  for (let lag = Math.floor(sampleRate / highest); lag <= sampleRate / lowest; lag++) {
    let [product, energy, shifted] = [0, 0, 0]
    for (let at = 0; at < frame; at++) {
      const [one = 0, other = 0] = [samples[at], samples[at + lag]]
      product += one * other
      energy += one * one
      shifted += other * other
    }
    scores[lag] = energy > 0.001 ? product / Math.sqrt(energy * shifted) : 0
  }
  const best = Math.max(...scores.filter((score) => score !== undefined))
  if (!(best > likeness)) return undefined
  return scores.findIndex((score, lag) => score > best * 0.95 && score >= (scores[lag + 1] ?? 0))
}

/** The same for a recording. Nothing either when the phone can't read it. */
export async function measurePitch(data: Blob): Promise<number | undefined> {
  if (data.size > largestBytes) return undefined
  try {
    const sound = await new OfflineAudioContext(1, 1, sampleRate).decodeAudioData(await data.arrayBuffer())
    return findPitch(sound.getChannelData(0))
  } catch {
    return undefined
  }
}
