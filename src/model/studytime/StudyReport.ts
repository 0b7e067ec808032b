import { type InferOutput, isoDate, minValue, pipe, string } from 'valibot'
import { record, wholeNumber } from '#/base/schema'

/** One finished study session, as it is reported to the server. */
export type StudyReport = InferOutput<typeof studyReportSchema>
export const studyReportEntries = {
  /** By it the server knows a report that it gets twice. */
  sessionId: string(),
  resourceType: string(),
  resourceId: string(),
  activityType: string(),
  durationMs: pipe(wholeNumber, minValue(0)),
  /** The learner's own day on which it began. */
  date: pipe(string(), isoDate()),
}
export const studyReportSchema = record(studyReportEntries)
