import { expect, test } from 'vitest'
import { TapSeries } from './TapSeries'

test.each([
  ['five taps within exactly two seconds', [0, 100, 200, 300, 2000], 2000],
  ['a fifth tap that comes too late begins anew', [0, 100, 200, 300, 2500, 2600, 2700, 2800, 2900], 2900],
  ['four taps', [0, 1, 2, 3], undefined],
])('%s', (_, times, expected) => {
  const series = new TapSeries()
  expect(times.find((time) => series.tap(time))).toBe(expected)
})
