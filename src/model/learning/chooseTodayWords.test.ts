/*
 * Checks which words a day brings, in which order, and which of them are already done. The helper
 * works out the current session from the same answers that it passes to chooseTodayWords, so both
 * agree on where the day begins. It turns the list into one line of text, in which a tick marks a
 * done word and a question mark a review. Time is fixed to ten in the morning in Shanghai unless a
 * test sets its own.
 */
import { expect, test } from 'vitest'
import { UserWordLearningLog } from '#/data/synced/models/UserWordLearningLog'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { chooseTodayWords, type DayNotes, type DayPlan } from './chooseTodayWords'
import { findCurrentSession, type LatestDays } from './currentSession'

const now = Date.UTC(2027, 0, 1, 2)
const clock = { now: () => now }
const words = ['dog', 'ant', 'cat', 'bee'].map((word, index) => ({ word, addTime: `2026-12-0${index + 1}` }))
const status = (word: string, fields: Partial<UserWordLearningStatus>) =>
  [word, { ...UserWordLearningStatus.create({ userId: 'anna', word }, clock), ...fields }] as const
/**
 * In these tests type 1 is an answer while learning and type 2 one in a review; result 3 means the
 * word was known.
 */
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
function choose({ logs = [], ...day }: Partial<DayNotes & LatestDays> = {}, plan: Partial<DayPlan> = {}) {
  const session = findCurrentSession({ now, answers: logs, sessions: [], finishedAt: [], ...day })
  // The fields of the day come last and so replace the defaults before them.
  const list = chooseTodayWords(
    { session, words, otherWords: new Set(), statuses: new Map(), logs, ...day },
    {
      newWords: 3,
      reviews: 2,
      fetchOrder: 'sequential',
      displayOrder: 'learnFirst',
      frequencies: new Map([['cat', 9]]),
      // shuffle takes floor(0.999 × (last + 1)), which is "last" itself in short lists: with last
      // = 3 it is floor(3.996) = 3, so each word is swapped with itself.
      random: () => 0.999, // leaves the order as it is
      ...plan,
    },
  )
  return list
    .map((item) => `${item.status === 'done' ? '✓' : ''}${item.word}${item.type === 'review' ? '?' : ''}`)
    .join(' ')
}

// The plan asks for three of the four words, so the order also decides which one is left out. Only
// "cat" has a frequency; the others follow in the order of the book.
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
  // "ant" has left "unseen" and was answered today, so it is done and uses one of three places.
  // "bee" was begun today, "cat" has only a status from before, and "dog" no longer fits in.
  const statuses = new Map([status('cat', {}), status('bee', {}), status('ant', { learningStatus: 'reviewing' })])
  expect(choose({ statuses, logs: [answer('bee', 1, 3), answer('ant', 1, 3)] })).toBe('✓ant bee cat')
})

test('reviews are due by the calendar, what was forgotten first, then the longest overdue, as many as planned', () => {
  const due = (word: string, nextReviewAt: string, fields: Partial<UserWordLearningStatus> = {}) =>
    status(word, { learningStatus: 'reviewing', intervalDays: 6, nextReviewAt, ...fields })
  // An interval of one day with fewer than three right answers in a row marks a word as forgotten.
  const forgotten = { intervalDays: 1, consecutiveCorrect: 1 }
  const statuses = new Map([
    due('dog', '2026-12-31T16:00:00Z', forgotten), // midnight in Shanghai
    due('ant', '2027-01-01T16:00:00Z', forgotten),
    due('cat', '2026-12-28T16:00:00Z'),
    due('bee', '2026-12-30T16:00:00Z'),
    due('map', '2026-12-20T16:00:00Z', forgotten),
    due('key', '2026-12-20T16:00:00Z'),
  ])
  // "dog" fell due at this day's midnight, "ant" only falls due at the next one. "cat" has waited
  // longer than "bee", and the plan has room for two.
  expect(choose({ statuses })).toBe('dog? cat?')
  // Those of other books fill the number. What is in none of them any more stays away.
  expect(choose({ statuses, otherWords: new Set(['map']) }, { reviews: 5 })).toBe('dog? cat? bee? map?')
})

test('a review stays to be done until the word is known, also after the list is built anew', () => {
  // The date lies days ahead, so nothing but the day's answers can keep these words in the list.
  const tomorrow = { learningStatus: 'reviewing', nextReviewAt: '2027-01-06T16:00:00Z' }
  const statuses = new Map([status('dog', tomorrow), status('ant', tomorrow)])
  const logs = [answer('dog', 2, 1), answer('ant', 2, 2)]
  expect(choose({ statuses, logs }, { newWords: 0 })).toBe('dog? ant?')
  expect(choose({ statuses, logs: [...logs, answer('dog', 2, 3)] }, { newWords: 0 })).toBe('✓dog? ant?')
  // The later entry replaces that of "ant". Unseen again, it drops out of the reviews in spite of
  // its answer and returns as a new word, ahead of "cat" and "bee" because it has a status.
  const isReset = new Map([...statuses, status('ant', { learningStatus: 'unseen' })])
  expect(choose({ statuses: isReset, logs }, { newWords: 1 })).toBe('ant dog?')
})

test('after the last session nothing is left, until another one is open: it brings reviews or, without any, new words', () => {
  const learned = { learningStatus: 'reviewing', nextReviewAt: '2027-01-01T16:00:00Z' }
  const statuses = new Map([status('dog', learned)])
  const logs = [answer('dog', 1, 3)]
  const done = session('DONE', '2027-01-01T00:30:00Z')
  const sessions = [done, session('IN_PROGRESS', '2027-01-01T01:30:00Z')]
  expect(choose({ statuses, logs, sessions: [done] })).toBe('')
  // The answer for "dog" came before this session began and is not counted, so there is room for
  // three more new words.
  expect(choose({ statuses, logs, sessions })).toBe('ant cat bee')
  const isDue = status('ant', { ...learned, nextReviewAt: '2026-12-31T16:00:00Z' })
  expect(choose({ statuses: new Map([...statuses, isDue]), logs, sessions })).toBe('ant?')
  // Once reviewed, "ant" is no longer due, but as a done review it still keeps new words out of
  // this session.
  const review = answer('ant', 2, 3, '2027-01-01T01:40:00Z')
  expect(choose({ statuses: new Map([...statuses, status('ant', learned)]), logs: [...logs, review], sessions })).toBe(
    '✓ant?',
  )
})

/** In the evening "dog" was learned, and past midnight "ant". */
const overMidnight = (isFinished: boolean) => {
  // Both words fall due at the midnight between the two answers: not yet for the evening, but at
  // once for the new day.
  const learned = { learningStatus: 'reviewing', nextReviewAt: '2026-12-31T16:00:00Z' }
  const logs = [answer('dog', 1, 3, '2026-12-31T15:57:00.000Z'), answer('ant', 1, 3, '2026-12-31T16:03:00.000Z')]
  const lastNight = session(isFinished ? 'DONE' : 'IN_PROGRESS', '2026-12-31T15:57:00Z')
  return {
    statuses: new Map([status('dog', learned), status('ant', learned)]),
    logs,
    sessions: [{ ...lastNight, endTime: isFinished ? '2026-12-31T16:03:00.000+00:00' : null }],
  }
}
const at = (time: string) => ({ now: Date.parse(time) })

// The last answer was given at 00:03 in Shanghai. Five minutes later the evening still goes on,
// with two of three new words done and "cat" left; fifteen minutes later the new day has begun,
// and both learned words are reviews.
test.each([
  ['whoever goes on past midnight finishes the day before', '2026-12-31T16:08:00Z', false, '✓dog ✓ant cat'],
  ['whoever has stopped begins the next one', '2026-12-31T16:18:00Z', false, 'cat bee dog? ant?'],
  ['once it is finished, the next one begins at once', '2026-12-31T16:08:00Z', true, 'cat bee dog? ant?'],
  ['it takes nothing from the next one', '2027-01-01T02:00:00Z', true, 'cat bee dog? ant?'],
])('%s', (_, now, isFinished, expected) => {
  expect(choose({ ...overMidnight(isFinished), ...at(now) })).toBe(expected)
  // In a tunnel, only the phone knows of the session.
  const finishedAt = isFinished ? [Date.parse('2026-12-31T16:03:01Z')] : []
  // The result must be the same without any session record: an open evening is recognised by its
  // answers alone, a finished one by the moment noted on the phone.
  expect(choose({ ...overMidnight(isFinished), ...at(now), sessions: [], finishedAt })).toBe(expected)
})

// "mixed" looks like "learnFirst" here only because the fixed random number leaves new words and
// reviews in the order in which they are joined.
test.each([
  ['reviewFirst', 'dog? ant cat'],
  ['learnFirst', 'ant cat dog?'],
  ['mixed', 'ant cat dog?'],
] as const)('a day in the order "%s"', (displayOrder, expected) => {
  const statuses = new Map([status('dog', { learningStatus: 'reviewing', nextReviewAt: '2026-12-31T16:00:00Z' })])
  expect(choose({ statuses }, { displayOrder, newWords: 2 })).toBe(expected)
})
