import { expect, test } from 'vitest'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { WordAssessmentItem } from '#/data/synced/models/WordAssessmentItem'
import { newAssessmentBatch, resultFor, unverifiedMasteredWords } from './wordAssessmentPolicy'

const dayMs = 24 * 60 * 60 * 1000
const now = Date.UTC(2027, 0, 31)
const clock = { now: () => now }
const ago = (days: number) => new Date(now - days * dayMs).toISOString()

const status = (word: string, learningStatus: string, days = 60) =>
  UserWordLearningStatus.create({ userId: 'anna', word, learningStatus, updatedAt: ago(days) }, clock)
const passed = ({ word, learningStatus, updatedAt }: UserWordLearningStatus, days: number) =>
  WordAssessmentItem.create(
    {
      ...{ id: `${word}${days}`, sessionId: 's', userId: 'anna', word, result: 'passed', assessedAt: ago(days) },
      ...{ originalLearningStatus: learningStatus, originalStatusUpdatedAt: updatedAt },
    },
    clock,
  )

test('only mastered words are tested, and a known one again after 30 days or when it was learned anew', () => {
  const statuses = [status('ant', 'done'), status('bee', 'familiar'), status('cat', 'reviewing'), status('dog', 'done')]
  const [ant, bee, , dog] = statuses as [UserWordLearningStatus, UserWordLearningStatus, never, UserWordLearningStatus]
  const items = [passed(ant, 29), passed(bee, 30), passed({ ...dog, updatedAt: ago(70) }, 3)]
  const words = ['ant', ' bee ', 'bee', 'cat', 'dog', 'new', '']
  expect(unverifiedMasteredWords(words, items, statuses, now)).toEqual(['bee', 'dog'])
})

test('a test holds twenty words: those never tested first, familiar ones before others, the oldest first', () => {
  const statuses = Array.from({ length: 30 }, (_, index) =>
    status(`word${index}`, index % 10 === 0 ? 'familiar' : 'done', 40 + index),
  )
  const [first] = statuses as [UserWordLearningStatus]
  const words = statuses.map(({ word }) => word)
  const batch = newAssessmentBatch(words, [passed(first, 35)], statuses, now).map(({ word }) => word)
  expect(batch).toHaveLength(20)
  expect(batch.slice(0, 4)).toEqual(['word20', 'word10', 'word29', 'word28'])
  expect(batch).not.toContain('word0')
})

test.each([
  [0, false, 0, false, 'passed'],
  [1, false, 0, false, 'failed'],
  [0, true, 0, false, 'failed'],
  [0, false, 1, false, 'failed'],
  [0, false, 0, true, 'failed'],
])('%i mistakes, a hint: %s, after %i mistakes, a hint: %s means %s', (errorCount, hintUsed, errors, hint, result) => {
  expect(resultFor({ errorCount, hintUsed }, { errorCount: errors, hintUsed: hint })).toBe(result)
})
