import { expect, test } from 'vitest'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { applyAnswer } from './applyAnswer'
import { type LearningResult, learningResults } from './LearningStatus'

const { wrong, partly, correct } = learningResults
const now = Date.UTC(2027, 0, 1, 2) // ten in the morning in Shanghai
const clock = { now: () => now }
const make = (fields: Partial<UserWordLearningStatus> = {}) => ({
  ...UserWordLearningStatus.create({ userId: 'anna', word: 'apple' }, clock),
  ...fields,
})

const learn = (results: readonly LearningResult[], shouldClearCorrectCount = false) =>
  results.reduce(
    (status, result) => applyAnswer(status, { type: 'learn', result, shouldClearCorrectCount }, now),
    make(),
  )

test('a new word is learned when it was known three times, and is due tomorrow at midnight', () => {
  expect(learn([correct, correct])).toMatchObject({ learningStatus: 'unseen', correctCount: 2, nextReviewAt: null })
  expect(learn([correct, correct, correct])).toMatchObject({
    learningStatus: 'reviewing',
    correctCount: 3,
    familiarityLevel: 30,
    intervalDays: 1,
    repetitionCount: 1,
    nextReviewAt: '2027-01-01T16:00:00.000Z',
  })
})

test('a mistake takes the earlier answers back only where it shall', () => {
  expect(learn([correct, correct, wrong, correct]).learningStatus).toBe('reviewing')
  expect(learn([correct, correct, wrong, correct], true)).toMatchObject({ learningStatus: 'unseen', correctCount: 1 })
})

test('a word that is known every time comes back later and later, until it counts as mastered', () => {
  let status = make({ learningStatus: 'reviewing', repetitionCount: 1, intervalDays: 1 })
  const seen = []
  for (let time = 0; time < 7; time++) {
    status = applyAnswer(status, { type: 'review', result: correct }, now)
    seen.push([status.intervalDays, status.learningStatus])
  }
  expect(seen).toEqual([
    [6, 'reviewing'],
    [15, 'reviewing'],
    [38, 'done'],
    [95, 'done'],
    [238, 'done'],
    [365, 'done'],
    [365, 'done'],
  ])
})

test.each([
  [partly, 3, 15, 23],
  [wrong, 3, 15, 3],
  [wrong, 1, 1, 6],
  [partly, 0, 0, 1],
])('after the answer %i in round %i, an interval of %i days becomes %i', (result, repetitionCount, days, next) => {
  const status = make({ learningStatus: 'done', repetitionCount, intervalDays: days })
  expect(applyAnswer(status, { type: 'review', result }, now)).toMatchObject({
    learningStatus: 'reviewing',
    intervalDays: next,
    repetitionCount: repetitionCount + 1,
  })
})

test.each([
  [10, wrong, 0],
  [95, correct, 100],
])(
  'how familiar a word is stays between 0 and 100: from %i by the answer %i to %i',
  (familiarityLevel, result, level) => {
    expect(applyAnswer(make({ familiarityLevel }), { type: 'review', result }, now).familiarityLevel).toBe(level)
  },
)
