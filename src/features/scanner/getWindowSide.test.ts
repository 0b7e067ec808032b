/*
 * Checks the limit of 250, the margin of 48 and the 0.72 share.
 */
import { expect, test } from 'vitest'
import { getWindowSide } from './getWindowSide'

test.each([
  [360, 640, 250],
  [280, 640, 232],
  [200, 300, 144],
])('in a place of %i × %i pixels the window has %i', (width, height, side) => {
  expect(getWindowSide(width, height)).toBeCloseTo(side)
})
