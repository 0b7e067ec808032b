import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { GlossaryWord } from './GlossaryWord'

test('a word is added at local time', () => {
  const clock = new FakeClock(Date.UTC(2027, 0, 1, 0, 30, 0, 5))
  expect(GlossaryWord.create('apple', clock).addTime).toBe('2027-01-01 08:30:00.005') // here that of Shanghai
})

test('a word added at another time is another one, and one without lessons is unseen', () => {
  const word = { id: '1', word: 'apple', addTime: '2026' }
  expect(GlossaryWord.equals(word, { ...word, id: '2' })).toBe(true)
  expect(GlossaryWord.equals(word, { ...word, addTime: '2027' })).toBe(false)
  const statuses = [word, { ...word, status: { learningStatus: 'learning' } }].map(GlossaryWord.getLearningStatus)
  expect(statuses).toEqual(['unseen', 'learning'])
})
