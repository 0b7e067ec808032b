import { expect, test } from 'vitest'
import { compareVersion } from './compareVersion'

test.each([
  ['1.17.9', -1],
  ['1.9', -1],
  ['1.18', 0],
  ['1.18.0.0', 0],
  ['1.18.0.1', 1],
  ['1.18.1', 1],
  ['2', 1],
  ['1.18.0-beta', 0],
  ['', -1],
])('compares %s with 1.18.0 part by part: %i', (version, answer) => {
  expect(compareVersion(version)).toBe(answer)
})
