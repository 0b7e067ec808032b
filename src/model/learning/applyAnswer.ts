import { startOfDay } from '#/base/dates/calendar'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import { type LearningResult, learningResults, type TaskType } from './LearningStatus'

/** So often a new word has to be known before it is reviewed. */
export const answersToLearn = 3
/** A word that is due only after so many days counts as mastered. */
const masteredDays = 30
const longestDays = 365

export interface Answer {
  readonly type: TaskType
  readonly result: LearningResult
  /** For a new word: a mistake takes its earlier right answers back. */
  readonly shouldClearCorrectCount?: boolean
}

const between = (least: number, value: number, most: number) => Math.min(Math.max(value, least), most)

/** Sets the next date: a day later, then six, then each time longer by the word's own factor. */
function schedule(status: UserWordLearningStatus, now: number): UserWordLearningStatus {
  const { repetitionCount, intervalDays, easinessFactor } = status
  const days = repetitionCount === 0 ? 1 : repetitionCount === 1 ? 6 : Math.round(intervalDays * easinessFactor)
  const interval = between(1, days, longestDays)
  const nextReviewAt = new Date(startOfDay(now, interval)).toISOString()
  return { ...status, intervalDays: interval, repetitionCount: repetitionCount + 1, nextReviewAt }
}

function learn(status: UserWordLearningStatus, answer: Answer, now: number): UserWordLearningStatus {
  const { correctCount, consecutiveCorrect, familiarityLevel } = status
  if (answer.result === learningResults.partly)
    return { ...status, consecutiveCorrect: 0, familiarityLevel: familiarityLevel - 10 }
  if (answer.result === learningResults.wrong)
    return {
      ...status,
      learningStatus: 'unseen',
      consecutiveCorrect: 0,
      familiarityLevel: familiarityLevel - 20,
      correctCount: answer.shouldClearCorrectCount ? 0 : correctCount,
    }
  const known = {
    ...status,
    correctCount: correctCount + 1,
    consecutiveCorrect: consecutiveCorrect + 1,
    familiarityLevel: familiarityLevel + 10,
  }
  if (known.correctCount < answersToLearn) return { ...known, learningStatus: 'unseen' }
  return schedule({ ...known, learningStatus: 'reviewing', repetitionCount: 0 }, now)
}

function review(status: UserWordLearningStatus, { result }: Answer, now: number): UserWordLearningStatus {
  const { consecutiveCorrect, familiarityLevel, intervalDays } = status
  if (result === learningResults.correct) {
    const next = schedule(
      { ...status, consecutiveCorrect: consecutiveCorrect + 1, familiarityLevel: familiarityLevel + 10 },
      now,
    )
    return { ...next, learningStatus: next.intervalDays < masteredDays ? 'reviewing' : 'done' }
  }
  const isPartly = result === learningResults.partly
  return schedule(
    {
      ...status,
      learningStatus: 'reviewing',
      consecutiveCorrect: 0,
      familiarityLevel: familiarityLevel - (isPartly ? 10 : 20),
      intervalDays: isPartly ? between(1, Math.round(intervalDays * 0.6), longestDays) : 1,
    },
    now,
  )
}

/** What the learner's answer makes of a word: how well it is known, and when it is asked again. */
export function applyAnswer(status: UserWordLearningStatus, answer: Answer, now: number): UserWordLearningStatus {
  const time = new Date(now).toISOString()
  const tried = {
    ...status,
    totalAttempts: status.totalAttempts + 1,
    lastStudiedAt: time,
    firstLearnedAt: status.firstLearnedAt ?? time,
  }
  const next = (answer.type === 'learn' ? learn : review)(tried, answer, now)
  return { ...next, familiarityLevel: between(0, next.familiarityLevel, 100) }
}

/** As if the learner had never seen the word. */
export const forget = (status: UserWordLearningStatus): UserWordLearningStatus => ({
  ...status,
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
})
