import { endOfDay, startOfDay } from '#/base/dates/calendar'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { isDue, type LearningResult, learningResults, type TaskType } from './LearningStatus'

const { wrong, partly, correct } = learningResults
/** So often a new word has to be known before it is reviewed. */
export const answersToLearn = 3
/** A word that is due only after so many days counts as mastered. */
const masteredDays = 30
const longestDays = 365

export interface Answer {
  /** For which task of the day it was given. What it means depends on what the word is by now. */
  readonly type: TaskType
  readonly result: LearningResult
  /** The learner only thought to know the word: its earlier right answers are taken back. */
  readonly shouldClearCorrectCount?: boolean
}

const between = (least: number, value: number, most: number) => Math.min(Math.max(value, least), most)

/** When an answer was given, and a moment of the day for which it counts: past midnight, the evening before may go on. */
interface Time {
  readonly at: number
  readonly day: number
}

function schedule(status: UserWordLearningStatus, days: number, { day }: Time): UserWordLearningStatus {
  const intervalDays = between(1, days, longestDays)
  return {
    ...status,
    learningStatus: intervalDays < masteredDays ? 'reviewing' : 'done',
    intervalDays,
    nextReviewAt: new Date(startOfDay(day, intervalDays)).toISOString(),
  }
}

function learn(status: UserWordLearningStatus, answer: Answer, time: Time): UserWordLearningStatus {
  if (answer.result === partly) return status
  if (answer.result === wrong)
    return {
      ...status,
      learningStatus: 'unseen',
      correctCount: answer.shouldClearCorrectCount ? 0 : status.correctCount,
    }
  const correctCount = status.correctCount + 1
  if (correctCount < answersToLearn) return { ...status, correctCount }
  return schedule({ ...status, correctCount, repetitionCount: 1 }, 1, time)
}

/**
 * After a day comes a review, then after six, then each time later by the word's own factor. What was forgotten is due the
 * next day. Between its dates a word may be asked again, on the same day or on another phone: that doesn't make it wait
 * longer.
 */
function review(status: UserWordLearningStatus, { result }: Answer, time: Time): UserWordLearningStatus {
  const { intervalDays, easinessFactor, repetitionCount, lastStudiedAt, nextReviewAt } = status
  const lastAt = Date.parse(lastStudiedAt ?? '')
  const isOfSameDay = startOfDay(time.day) <= lastAt && lastAt <= Math.max(endOfDay(time.day) - 1, time.at)
  if (!isDue(status, time.day) && !(nextReviewAt && isOfSameDay && result === wrong)) return status
  if (result === wrong) return schedule(status, 1, time)
  const next = { ...status, repetitionCount: repetitionCount + 1 }
  if (result === correct) return schedule(next, Math.max(6, Math.round(intervalDays * easinessFactor)), time)
  const shortened = Math.max(1, Math.round(intervalDays * 0.6))
  return { ...schedule(next, Math.round(shortened * easinessFactor), time), learningStatus: 'reviewing' }
}

/** Whether the learner has gone on with the word on a later day, on another phone. */
const isOutdated = ({ lastStudiedAt }: UserWordLearningStatus, at: number) =>
  lastStudiedAt !== null && startOfDay(Date.parse(lastStudiedAt)) > at

const familiarity = { [wrong]: -20, [partly]: -10, [correct]: 10 }

/**
 * What the learner's answer makes of a word: how well it is known, and when it is asked again.
 *
 * @param at when the answer was given. More may have been learned since, on another phone.
 * @param day a moment of the day for which it counts.
 */
export function applyAnswer(
  status: UserWordLearningStatus,
  answer: Answer,
  at: number,
  day = at,
): UserWordLearningStatus {
  const { learningStatus, familiarityLevel, consecutiveCorrect, totalAttempts, lastStudiedAt, firstLearnedAt } = status
  const isNew = learningStatus === 'unseen' || (answer.shouldClearCorrectCount && !isOutdated(status, at))
  const time = new Date(at).toISOString()
  return {
    ...(isNew ? learn : review)(status, answer, { at, day }),
    totalAttempts: totalAttempts + 1,
    consecutiveCorrect: answer.result === correct ? consecutiveCorrect + 1 : 0,
    familiarityLevel: between(0, familiarityLevel + familiarity[answer.result], 100),
    lastStudiedAt: Date.parse(lastStudiedAt ?? '') > at ? lastStudiedAt : time,
    firstLearnedAt: firstLearnedAt ?? time,
  }
}

const asNew = {
  learningStatus: 'unseen',
  familiarityLevel: 0,
  correctCount: 0,
  totalAttempts: 0,
  consecutiveCorrect: 0,
  easinessFactor: 2.5,
  intervalDays: 0,
  repetitionCount: 0,
  firstLearnedAt: null,
  lastStudiedAt: null,
  nextReviewAt: null,
} as const

/** The learner needs no more lessons for the word, or wants to begin with it as if it had never been seen. */
export const applyWish = (
  status: UserWordLearningStatus,
  wish: 'familiar' | 'anew',
  at: number,
): UserWordLearningStatus =>
  isOutdated(status, at) ? status : { ...status, ...(wish === 'anew' ? asNew : { learningStatus: 'familiar' }) }
