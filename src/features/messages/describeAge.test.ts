import { expect, test } from 'vitest'
import { describeAge } from './describeAge'

const minute = 60_000
const day = 24 * 60 * minute
const written = new Date(2025, 2, 7, 9, 5)

test.each([
  [-minute, '刚刚'],
  [59_000, '刚刚'],
  [minute, '1分钟前'],
  [60 * minute, '1小时前'],
  [7 * day - minute, '6天前'],
  [7 * day, '2025-03-07'],
])('a message that is %i ms old: %s', (age, text) => {
  const reader = { nowMs: written.getTime() + age, localeCode: 'zh_CN', justNow: '刚刚' }
  expect(describeAge(written, reader)).toBe(text)
})
