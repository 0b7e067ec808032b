import { nullish, number, optional, string } from 'valibot'
import { wholeNumber } from '#/base/schema'
import { maybeTime, newId, newTime } from '#/data/synced/fields'
import { type RecordOf, SyncedModel } from '#/data/synced/SyncedModel'

/** How far a learner is with a word. */
export type UserWordLearningStatus = RecordOf<typeof UserWordLearningStatus>
export const UserWordLearningStatus = new SyncedModel('UserWordLearningStatus', 'user_word_learning_status', {
  id: newId,
  userId: string(),
  word: string(),
  /** "unseen", "reviewing", "done" or "familiar". */
  learningStatus: nullish(string(), 'unseen'),
  /** From 0 to 100. */
  familiarityLevel: optional(wholeNumber, 0),
  correctCount: optional(wholeNumber, 0),
  totalAttempts: optional(wholeNumber, 0),
  consecutiveCorrect: optional(wholeNumber, 0),
  /** By which each interval is longer than the one before. */
  easinessFactor: optional(number(), 2.5),
  intervalDays: optional(wholeNumber, 0),
  repetitionCount: optional(wholeNumber, 0),
  firstLearnedAt: maybeTime,
  lastStudiedAt: maybeTime,
  nextReviewAt: maybeTime,
  createdAt: newTime,
  updatedAt: newTime,
  /** When the backend got it, by its own clock. None while only this device knows the word. */
  syncedAt: maybeTime,
})
