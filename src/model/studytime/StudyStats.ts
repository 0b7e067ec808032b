import { fallback, type InferOutput, nullish, number, pipe, string, transform, record as valibotRecord } from 'valibot'
import { record } from '#/base/schema'

/** A count or a duration; a fraction is dropped. */
export const amount = nullish(pipe(number(), transform(Math.trunc)), 0)

/** Milliseconds by "article", "word", "sentence" and "chat". */
export const durationsByResourceType = fallback(nullish(valibotRecord(string(), amount), {}), {})

/** All that the learner has studied up to now. */
export type StudyStats = InferOutput<typeof studyStatsSchema>
export const studyStatsSchema = record({
  totalStudyDurationMs: amount,
  totalActiveDays: amount,
  totalCheckinDays: amount,
  /** How many days in a row have reached their goal. Today breaks no streak while it lasts. */
  currentCheckinStreak: amount,
  durationsByResourceType,
})
