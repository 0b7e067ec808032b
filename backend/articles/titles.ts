import type { Context } from 'hono'
import { prefersChinese } from '../answers'
import type { StoredArticle } from './ArticleShelves'

/** In the learner's language, where there is one. */
export const titleOf = (c: Context, { title, titleZh }: StoredArticle) => (prefersChinese(c) && titleZh) || title

const longestTitle = 60

/** A first line that is no sentence, or else the first words. */
export function makeTitle(text: string): string {
  const [line = ''] = text.trim().split('\n')
  const isWhole = line.length <= longestTitle
  const start = isWhole ? line : line.slice(0, longestTitle).replace(/\s+\S*$/, '')
  return start.replace(/[.,;:]$/, '') + (isWhole ? '' : '…')
}
