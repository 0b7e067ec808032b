import { boolean, type InferOutput, nullish, string } from 'valibot'
import { maybe, record } from '#/base/schema'
import { amount, durationsByResourceType } from './StudyStats'

/** What the learner studied on one day. */
export type DailyStudy = InferOutput<typeof dailyStudySchema>
export const dailyStudySchema = record({
  /** Such as "2027-01-31": a day of the learner's own clock, wherever that was. */
  date: nullish(string(), ''),
  studyDurationMs: amount,
  /** The goal that held on that day. */
  goalMinutes: maybe(amount),
  /** Whether the day reached its goal. */
  isCheckinSuccess: nullish(boolean(), false),
  durationsByResourceType,
})
