import { parseSourcePosition } from '#/model/sentences/SentenceSource'
import type { UserSentenceBookSentence } from '#/model/sentences/UserSentenceBookRepository'

type Sourced = Pick<UserSentenceBookSentence, 'sourceType' | 'sourceId' | 'sourcePosition'>

/** A piece of an article's recording. */
export interface SentenceSegment {
  readonly startMs: number
  readonly endMs: number
}

const startNames = ['start', 'segmentStart', 'startSeconds']
const endNames = ['end', 'segmentEnd', 'endSeconds']

/** Where a sentence is heard in the recording of its article; nothing when nobody knows. */
export function getSentenceSegment(sentence: Sourced): SentenceSegment | undefined {
  const position = parseSourcePosition(sentence) ?? {}
  const find = (names: readonly string[]) =>
    names
      .map((name) => position[name])
      .filter((value) => typeof value === 'number' || (typeof value === 'string' && value.trim() !== ''))
      .map(Number)
      .find(Number.isFinite)
  const start = find(startNames)
  const end = find(endNames)
  if (start === undefined || end === undefined || start < 0 || start >= end) return undefined
  return { startMs: Math.round(start * 1000), endMs: Math.round(end * 1000) }
}

/** The article whose recording has all of the sentences; nothing when they have to be spoken. */
export function findCommonArticleId(sentences: readonly Sourced[]): string | undefined {
  const articleId = sentences[0]?.sourceId?.trim()
  const isOfArticle = (sentence: Sourced) =>
    sentence.sourceType === 'article' &&
    sentence.sourceId?.trim() === articleId &&
    getSentenceSegment(sentence) !== undefined
  return articleId && sentences.every(isOfArticle) ? articleId : undefined
}
