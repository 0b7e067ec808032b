import { type InferOutput, nullish, string } from 'valibot'
import { list, maybe, record } from '#/base/schema'
import { amount } from './StudyStats'

/** A book, an article or a partner in a chat, and how long the learner was busy with it on one day. */
export type DailyDetailItem = InferOutput<typeof itemSchema>
const itemSchema = record({
  resourceType: nullish(string(), ''),
  resourceId: nullish(string(), ''),
  resourceTitle: nullish(string(), ''),
  resourceSubtitle: maybe(string()),
  durationMs: amount,
  /** The learning library that holds the article. */
  albumId: maybe(string()),
  albumName: maybe(string()),
})

/** What exactly the learner studied on one day. */
export type DailyDetail = InferOutput<typeof dailyDetailSchema>
export const dailyDetailSchema = record({ totalStudyDurationMs: amount, items: nullish(list(itemSchema), []) })
