import { expect, test } from 'vitest'
import { UserWordLearningLog } from '#/data/synced/models/UserWordLearningLog'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { chooseTodayWords, type DayNotes, type DayPlan } from './chooseTodayWords'

const now = Date.UTC(2027, 0, 1, 2)
const clock = { now: () => now }
const words = ['dog', 'ant', 'cat', 'bee'].map((word, index) => ({ word, addTime: `2026-12-0${index + 1}` }))
const status = (word: string, fields: Partial<UserWordLearningStatus>) =>
  [word, { ...UserWordLearningStatus.create({ userId: 'anna', word }, clock), ...fields }] as const
const answer = (word: string, learningType: number, learningResult: number, learningAt = '2027-01-01T01:00:00Z') =>
  UserWordLearningLog.create(
    { userId: 'anna', word, learningType, learningResult, learningAt, statusBefore: '', statusAfter: '' },
    clock,
  )
const session = (state: string, startTime: string) => ({
  ...{ id: startTime, userId: 'anna', learningDuration: 0, content: '[]', userGlossaryBookId: null },
  ...{ createdAt: startTime, startTime, endTime: null, status: state },
})

/** The day's words, done ones with a tick. */
function choose(day: Partial<DayNotes> = {}, plan: Partial<DayPlan> = {}) {
  const list = chooseTodayWords(
    { now, words, statuses: new Map(), logs: [], sessions: [], ...day },
    {
      newWords: 3,
      reviews: 2,
      fetchOrder: 'sequential',
      displayOrder: 'learnFirst',
      frequencies: new Map([['cat', 9]]),
      random: () => 0.999, // leaves the order as it is
      ...plan,
    },
  )
  return list
    .map((item) => `${item.status === 'done' ? '✓' : ''}${item.word}${item.type === 'review' ? '?' : ''}`)
    .join(' ')
}

test.each([
  ['sequential', 'dog ant cat'],
  ['reverse', 'bee cat ant'],
  ['alphabetical', 'ant bee cat'],
  ['frequency', 'cat dog ant'],
  ['random', 'dog ant cat'],
] as const)('new words come in the order "%s"', (fetchOrder, expected) => {
  expect(choose({}, { fetchOrder })).toBe(expected)
})

test('what was begun today comes before what was begun earlier, and that before untouched words', () => {
  const statuses = new Map([status('cat', {}), status('bee', {}), status('ant', { learningStatus: 'reviewing' })])
  expect(choose({ statuses, logs: [answer('bee', 1, 3), answer('ant', 1, 3)] })).toBe('✓ant bee cat')
})

test('reviews are due by the calendar, the longest overdue first, as many as planned', () => {
  const due = (word: string, nextReviewAt: string) => status(word, { learningStatus: 'reviewing', nextReviewAt })
  const statuses = new Map([
    due('dog', '2026-12-31T16:00:00Z'), // midnight in Shanghai
    due('ant', '2027-01-01T16:00:00Z'),
    due('cat', '2026-12-28T16:00:00Z'),
    due('bee', '2026-12-30T16:00:00Z'),
  ])
  expect(choose({ statuses })).toBe('cat? bee?')
  expect(choose({ statuses }, { reviews: 5 })).toBe('cat? bee? dog?')
})

test('a review stays to be done until the word is known, also after the list is built anew', () => {
  const tomorrow = { learningStatus: 'reviewing', nextReviewAt: '2027-01-06T16:00:00Z' }
  const statuses = new Map([status('dog', tomorrow), status('ant', tomorrow)])
  const logs = [answer('dog', 2, 1), answer('ant', 2, 2)]
  expect(choose({ statuses, logs }, { newWords: 0 })).toBe('dog? ant?')
  expect(choose({ statuses, logs: [...logs, answer('dog', 2, 3)] }, { newWords: 0 })).toBe('✓dog? ant?')
  const isReset = new Map([...statuses, status('ant', { learningStatus: 'unseen' })])
  expect(choose({ statuses: isReset, logs }, { newWords: 1 })).toBe('ant dog?')
})

test('after the last session nothing is left, until another one is open; that one begins afresh', () => {
  const statuses = new Map([status('dog', { learningStatus: 'reviewing', nextReviewAt: '2027-01-01T16:00:00Z' })])
  const logs = [answer('dog', 1, 3)]
  const done = session('DONE', '2027-01-01T00:30:00Z')
  expect(choose({ statuses, logs, sessions: [done] })).toBe('')
  expect(choose({ statuses, logs, sessions: [done, session('IN_PROGRESS', '2027-01-01T01:30:00Z')] })).toBe(
    'ant cat bee',
  )
})

test('what is learned past midnight to finish a day takes nothing from the next one', () => {
  const statuses = new Map([status('dog', { learningStatus: 'reviewing', nextReviewAt: '2027-01-01T16:00:00Z' })])
  const lastNight = { ...session('DONE', '2026-12-31T15:57:00Z'), endTime: '2026-12-31T16:03:00.000+00:00' }
  const logs = [answer('dog', 1, 3, '2026-12-31T16:03:00.000Z')]
  expect(choose({ statuses, logs, sessions: [lastNight] })).toBe('ant cat bee')
})

test.each([
  ['reviewFirst', 'dog? ant cat'],
  ['learnFirst', 'ant cat dog?'],
  ['mixed', 'ant cat dog?'],
] as const)('a day in the order "%s"', (displayOrder, expected) => {
  const statuses = new Map([status('dog', { learningStatus: 'reviewing', nextReviewAt: '2026-12-31T16:00:00Z' })])
  expect(choose({ statuses }, { displayOrder, newWords: 2 })).toBe(expected)
})
