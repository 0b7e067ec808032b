import { expect, test } from 'vitest'
import { GlossaryWord } from './GlossaryWord'

test('a word added at another time is another one, and one without lessons is unseen', () => {
  const word = { id: '1', word: 'apple', addTime: '2026' }
  expect(GlossaryWord.equals(word, { ...word, id: '2' })).toBe(true)
  expect(GlossaryWord.equals(word, { ...word, addTime: '2027' })).toBe(false)
  const statuses = [word, { ...word, status: { learningStatus: 'learning' } }].map(GlossaryWord.getLearningStatus)
  expect(statuses).toEqual(['unseen', 'learning'])
})
