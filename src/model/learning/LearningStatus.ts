import { endOfDay } from '#/base/dates/calendar'
import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import type { TextKey } from '#/i18n/AppLocalizations'

/** How far a learner is with a word, and what it is called. A word without a record is unseen. */
export const learningStatuses = {
  unseen: 'learning_status.Unseen',
  reviewing: 'learning_status.Reviewing',
  done: 'learning_status.Done',
  familiar: 'learning_status.Familiar',
} as const satisfies Record<string, TextKey>

export type LearningStatus = keyof typeof learningStatuses

/** What an answer was worth. */
export const learningResults = { wrong: 1, partly: 2, correct: 3 } as const
export type LearningResult = (typeof learningResults)[keyof typeof learningResults]

/** "learn" is a new word of the day, "review" one that is due again. */
export type TaskType = keyof typeof taskNames
export const taskNames = { learn: 'To Learn', review: 'To Review' } as const satisfies Record<string, TextKey>

/** As answers are kept. */
export const learningTypes = { learn: 1, review: 2 } as const satisfies Record<TaskType, number>

/** The local midnight from which on a word is due, as an instant. */
export const isDue = ({ nextReviewAt }: Pick<UserWordLearningStatus, 'nextReviewAt'>, now: number): boolean =>
  nextReviewAt !== null && Date.parse(nextReviewAt) < endOfDay(now)
