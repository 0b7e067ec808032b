import { expect, test } from 'vitest'
import { TypingStatistics } from './TypingStatistics'

test('whole numbers are whole, since the result page drops fractions', () => {
  expect(new TypingStatistics(0, 60, 100, 29).accuracy).toBe(29)
  expect(new TypingStatistics(0, 2, 41, 41).wpm).toBe(246)
})
