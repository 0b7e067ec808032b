import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { GlossaryWord } from './GlossaryWord'

test('reads what others store, and counts a word without a time as added now', () => {
  const clock = new FakeClock(Date.UTC(2027, 0, 1, 0, 30, 0, 5))
  expect(GlossaryWord.fromJson({ id: 42, word: 'apple', addTime: null }, clock)).toEqual({
    id: '42',
    word: 'apple',
    addTime: '2027-01-01 08:30:00.005', // local time, here that of Shanghai
  })
  expect(GlossaryWord.fromJson({ addTime: '2026' }, clock)).toEqual({ id: '', word: '', addTime: '2026' })
})
