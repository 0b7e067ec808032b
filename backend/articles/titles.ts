import type { Context } from 'hono'
import { prefersChinese } from '../answers'
import { splitSentences } from '../language/splitSentences'
import type { ListedArticle } from './ArticleShelves'

/** In the learner's language, where there is one. */
export const titleOf = (c: Context, { title, titleZh }: Pick<ListedArticle, 'title' | 'titleZh'>) =>
  (prefersChinese(c) && titleZh) || title

const longestTitle = 60
/** Of a text, in characters: enough to see where its first sentences end. */
const beginning = 1000

/** The first line, the whole sentences of it that fit, or else its first words. */
export function makeTitle(text: string): string {
  const [line = ''] = text.trimStart().slice(0, beginning).trimEnd().split('\n')
  if (line.length <= longestTitle) return withoutStop(line)
  const ends = splitSentences(line).map(({ sentence, index }) => index + sentence.length)
  const end = ends.findLast((end) => end <= longestTitle)
  if (end) return withoutStop(line.slice(0, end))
  const words = line.slice(0, longestTitle).replace(/\s+\S*$/, '')
  // A clause is no title until something is in it.
  return `${withoutStop(/^.{20,}[,;:](?=\s)/.exec(words)?.[0] ?? words)}…`
}

const withoutStop = (title: string) => title.trimEnd().replace(/[.,;:]$/, '')
