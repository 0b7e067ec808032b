/*
 * Checks that quiet stretches don't lower the measured loudness, and that no samples give 0
 * instead of NaN.
 */
import { expect, test } from 'vitest'
import { measureLoudness } from './measureLoudness'

test('a voice is as loud with long pauses as without', () => {
  const voice = Array.from({ length: 8000 }, (_, at) => 0.5 * Math.sin(at))
  const measure = (samples: number[]) =>
    measureLoudness({ sampleRate: 8000, getChannelData: () => Float32Array.from(samples) })
  // Five seconds at 0.001 follow one second of voice; their power is far below a tenth of the
  // loudest frame's.
  const { loudness, peak } = measure([...voice, ...Array<number>(40_000).fill(0.001)])
  expect(loudness).toBeCloseTo(measure(voice).loudness)
  expect(peak).toBeCloseTo(0.5)
  expect(measure([]).loudness).toBe(0)
})
