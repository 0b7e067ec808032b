import { type InferOutput, nullish, string } from 'valibot'
import { record, wholeNumber } from '#/base/schema'

/** A group of articles that the learner made: a playlist. */
export type ArticleCategory = InferOutput<typeof articleCategorySchema>
export const articleCategorySchema = record({
  id: string(),
  name: string(),
  /** Its place among the others: the largest comes first. */
  order: nullish(wholeNumber, 0),
  articleCount: nullish(wholeNumber, 0),
  addTime: nullish(string(), ''),
  updateTime: nullish(string(), ''),
})

export const ArticleCategory = {
  /** The one that every learner has. */
  isDefault: ({ id }: ArticleCategory): boolean => id === 'default',
}
