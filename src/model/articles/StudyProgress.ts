import { type InferOutput, string } from 'valibot'
import { maybe, record } from '#/base/schema'
import { amount } from '#/model/studytime/StudyStats'

/** How far the learner is on the way to a goal, in days. */
export type StudyProgress = InferOutput<typeof studyProgressSchema>
export const studyProgressSchema = record({
  currentDays: amount,
  finishedDays: amount,
  totalDays: amount,
  /** What the button to go on opens. */
  studyToPageUrl: maybe(string()),
})

export const StudyProgress = {
  /** Before the server has told. */
  start: { currentDays: 1, finishedDays: 0, totalDays: 7, studyToPageUrl: null } satisfies StudyProgress,

  /** From 0 to 1, in whole percents. */
  getProgressPercent: ({ finishedDays, totalDays }: StudyProgress): number =>
    totalDays > 0 ? Math.min(1, Math.max(0, Math.trunc((finishedDays * 100) / totalDays) / 100)) : 0,
}
