/*
 * Checks how answers and wishes change the learning status of a word, from the first lesson to
 * intervals of a year. Each test builds a plain status, passes it through applyAnswer or applyWish
 * at a chosen moment, and compares the status that comes back. Results are fed into the next call,
 * so sequences of answers can be played without any storage. Since days begin at midnight in
 * Shanghai, the expected dates end in 16:00 UTC.
 */
import { expect, test } from 'vitest'
import { startOfDay } from '#/base/dates/calendar'
import { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { applyAnswer, applyWish } from './applyAnswer'
import { type LearningResult, learningResults } from './LearningStatus'

const { wrong, partly, correct } = learningResults
const now = Date.UTC(2027, 0, 1, 2) // ten in the morning in Shanghai
const clock = { now: () => now }
const dayMs = 24 * 60 * 60 * 1000
/**
 * The day of "now" began at 2026-12-31T16:00Z, so a word with this date is just due. Without it,
 * review would return the status unchanged.
 */
const due = { nextReviewAt: new Date(startOfDay(now)).toISOString() }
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
  // The third right answer reaches answersToLearn and schedules one day ahead. Familiarity gains
  // 10 for each of them, which makes 30.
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
  // The mistake leaves the count at 2, so the next right answer is the third. With the flag below,
  // the count falls to 0 and then rises to 1.
  expect(learn([correct, correct, wrong, correct]).learningStatus).toBe('reviewing')
  expect(learn([correct, correct, wrong, correct], true)).toMatchObject({ learningStatus: 'unseen', correctCount: 1 })
})

test('a word that is known every time comes back later and later, until it counts as mastered', () => {
  let status = make({ ...due, learningStatus: 'reviewing', repetitionCount: 1, intervalDays: 1 })
  const seen = []
  for (let time = 0; time < 7; time++) {
    // Each answer comes at the very moment the word falls due, since an earlier one would not
    // lengthen the interval.
    status = applyAnswer(status, { type: 'review', result: correct }, Date.parse(status.nextReviewAt ?? ''))
    seen.push([status.intervalDays, status.learningStatus])
  }
  // The factor is 2.5, with at least 6 days: 1 gives 6, then 15, 37.5 rounded to 38, 95, 237.5
  // rounded to 238, and from there the limit of 365. From 30 days on the word is "done".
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

// A partly known word is first shortened to 0.6 of its interval and then multiplied by 2.5,
// rounded both times: 38 becomes 23 and then 58, 6 becomes 4 and then 10. It stays "reviewing"
// even at 58 days, and a wrong answer leaves the repetition count alone.
test.each([
  [partly, 4, 38, 58],
  [partly, 3, 15, 23],
  [partly, 2, 6, 10],
  [partly, 1, 1, 3],
  [wrong, 3, 15, 1],
])('after the answer %i in round %i, an interval of %i days becomes %i', (result, repetitionCount, days, next) => {
  const status = make({ ...due, learningStatus: 'reviewing', repetitionCount, intervalDays: days })
  expect(applyAnswer(status, { type: 'review', result }, now)).toMatchObject({
    learningStatus: 'reviewing',
    intervalDays: next,
    repetitionCount: result === wrong ? repetitionCount : repetitionCount + 1,
  })
})

test('in a month of days, whatever was answered worse comes earlier', () => {
  /** What a day makes of a word: one that isn't known at once comes round again until it is. */
  const answer = (status: UserWordLearningStatus, result: LearningResult, at: number) =>
    (result === correct ? [correct] : [result, correct]).reduce(
      (status, result, minute) => applyAnswer(status, { type: 'review', result }, at + minute * 60_000),
      status,
    )
  const next = ({ nextReviewAt }: UserWordLearningStatus) => Date.parse(nextReviewAt ?? '')
  // The list holds every distinct state a word can have reached, not a learner's vocabulary. Known
  // each time, the word gets 6 days on day 1, 15 on day 7 and 38 on day 22, so the limit of 365,
  // where two answers could give the same date, stays out of reach.
  let words = [learn([correct, correct, correct])]
  for (let day = 1; day <= 30; day++) {
    const at = now + day * dayMs
    // Sorted by interval, so that the dates compared below must rise from one word to the next.
    const today = words
      .filter((word) => next(word) <= at)
      .toSorted((one, other) => one.intervalDays - other.intervalDays)
    const answered = [wrong, partly, correct].map((result) => today.map((word) => answer(word, result, at)))
    const [forgotten = [], vague = [], known = []] = answered.map((words) => words.map(next))
    today.forEach((_, at) => {
      // A missing date becomes 0, which makes the comparison fail instead of passing unnoticed.
      expect(forgotten[at]).toBeLessThan(vague[at] ?? 0)
      expect(vague[at]).toBeLessThan(known[at] ?? 0)
    })
    // Who has known a word better until now never waits less for the same answer.
    for (const dates of [forgotten, vague, known]) expect(dates).toEqual(dates.toSorted((one, other) => one - other))
    const rest = words.filter((word) => next(word) > at)
    const all = [...rest, ...answered.flat()]
    // Each due word branches into three, so states with the same interval and date are merged to
    // keep the list from growing threefold with every review.
    words = [...new Map(all.map((word) => [`${word.intervalDays} ${word.nextReviewAt}`, word])).values()]
  }
  // Guards against a loop that hardly branched and therefore compared next to nothing.
  expect(words.length).toBeGreaterThan(30)
})

test.each([
  ['known again on the same day', now + 60_000, correct, 6],
  ['not quite known on the same day', now + 60_000, partly, 6],
  ['forgotten after all on the same day', now + 60_000, wrong, 1],
  ['answered on another phone a day before', now - dayMs, wrong, 6],
])('a word that is not due any more and is %s', (_, at, result, interval) => {
  const status = make({ ...due, learningStatus: 'reviewing', repetitionCount: 1, intervalDays: 1 })
  const reviewed = applyAnswer(status, { type: 'review', result: correct }, now)
  // The first answer moved the word from 1 day to 6. Only a mistake on that same day takes this
  // back; the other answers still count as attempts, and lastStudiedAt never moves backwards.
  expect(applyAnswer(reviewed, { type: 'review', result }, at)).toMatchObject({
    learningStatus: 'reviewing',
    totalAttempts: 2,
    intervalDays: interval,
    nextReviewAt: new Date(startOfDay(now, interval)).toISOString(),
    lastStudiedAt: new Date(Math.max(at, now)).toISOString(),
  })
})

test('who goes on past midnight is asked again on the new day', () => {
  const midnight = startOfDay(now)
  const evening = midnight - 60_000
  // The answer is given after midnight but counts for the evening before, so "tomorrow" is the
  // midnight that has just passed.
  const answer = (status: UserWordLearningStatus, result: LearningResult, minute: number) =>
    applyAnswer(status, { type: 'review', result }, midnight + minute * 60_000, evening)
  const nextDay = { nextReviewAt: new Date(midnight).toISOString(), intervalDays: 1 }
  const word = make({ learningStatus: 'reviewing', intervalDays: 6, nextReviewAt: new Date(evening).toISOString() })
  const forgotten = answer(word, wrong, 3)
  expect(forgotten).toMatchObject(nextDay)
  expect(answer(forgotten, correct, 5)).toMatchObject(nextDay)
  // The right answer at minute 3 gives 15 days. It already lies past the end of the evening's day,
  // so review must also accept a last answer up to the present one for the mistake at minute 5 to
  // count.
  expect(answer(answer(word, correct, 3), wrong, 5)).toMatchObject(nextDay)
})

test('what a phone answered before the word was learned on another one takes nothing back', () => {
  const learned = learn([correct, correct, correct])
  // These three change with every answer, even one that comes too late; the rest has to stay as it
  // was.
  const { totalAttempts: _, consecutiveCorrect: __, familiarityLevel: ___, ...progress } = learned
  for (const result of [wrong, correct])
    expect(applyAnswer(learned, { type: 'learn', result }, now - dayMs)).toMatchObject(progress)
  // The flag would normally send the word back to learning, but not when it was studied on a later
  // day than the answer.
  expect(
    applyAnswer(learned, { type: 'learn', result: wrong, shouldClearCorrectCount: true }, now - dayMs),
  ).toMatchObject(progress)
  expect(applyWish(learned, 'anew', now - dayMs)).toEqual(learned)
  expect(applyWish(learned, 'anew', now)).toMatchObject({ learningStatus: 'unseen', correctCount: 0 })
})

test.each([
  [10, wrong, 0],
  [95, correct, 100],
])(
  'how familiar a word is stays between 0 and 100: from %i by the answer %i to %i',
  (familiarityLevel, result, level) => {
    // The word made here is unseen, so the answer is handled as a lesson although its type says
    // review: the status decides, not the type.
    expect(applyAnswer(make({ familiarityLevel }), { type: 'review', result }, now).familiarityLevel).toBe(level)
  },
)
