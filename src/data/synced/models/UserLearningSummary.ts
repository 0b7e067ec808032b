/*
 * Declares the read-only model of a learner's totals, from which its table here and the reading of
 * backend rows follow.
 */
import { string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** A learner's totals. The backend works them out. */
export type UserLearningSummary = RecordOf<typeof UserLearningSummary>
/**
 * With `userId` as key instead of `id`, the unique index on `user_id` leaves room for one row per
 * learner.
 */
export const UserLearningSummary = new PulledModel(
  'UserLearningSummary',
  'view_user_learning_summary',
  {
    userId: string(),
    totalLearningSeconds: wholeNumber,
    todayLearningSeconds: wholeNumber,
    totalLearningDays: wholeNumber,
    masteredWordsCount: wholeNumber,
    consecutiveCheckinDays: wholeNumber,
    totalCheckinDays: wholeNumber,
    lastCheckinDate: maybe(string()),
    /** A list of days as JSON. */
    checkinCalendar: maybe(string()),
    updatedAt: string(),
  },
  { key: 'userId' },
)
