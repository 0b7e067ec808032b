import { boolean, type InferOutput, string } from 'valibot'
import { maybe, record, wholeNumber } from '#/base/schema'

/** How an article or a library is shared with others. */
export type ShareModel = InferOutput<typeof shareSchema>
export const shareSchema = record({
  id: string(),
  link: maybe(string()),
  /** Days until nobody can open it any more; 0 means never. */
  expired: maybe(wholeNumber),
  password: maybe(string()),
  /** Whether others may hand it on. */
  isForward: maybe(boolean()),
  /** The article that is shared. */
  learnId: maybe(string()),
  /** The library that is shared. */
  albumId: maybe(string()),
})
