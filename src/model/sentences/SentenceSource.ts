import { isJsonObject, type JsonObject, parseJson } from '#/base/json'
import type { UserSentenceBookSentence } from '#/data/synced/models/UserSentenceBookSentence'

/** "manual": typed in by the learner. */
export type SentenceSourceType = 'article' | 'word_example' | 'ai_coach' | 'manual'

/** Where a sentence comes from. */
export interface SentenceSource {
  readonly sourceType: SentenceSourceType
  /** The id of the article, or the word. */
  readonly sourceId?: string
  /** See `createSourcePosition`. */
  readonly sourcePosition?: string
  readonly sourceTitle?: string
}

interface Place {
  /** Among the sentences of the article. */
  readonly sentenceIndex: number
  /** In the article's recording, in seconds. */
  readonly start?: number
  readonly end?: number
  readonly mediaId?: string
}

/** The place of a sentence in its source, as it is stored. */
export const createSourcePosition = ({ sentenceIndex, start, end, mediaId }: Place): string =>
  JSON.stringify({ sentenceIndex, start, end, mediaId: mediaId?.trim() || undefined })

/** Nothing when there is none, or none that can be read. */
export function parseSourcePosition({
  sourcePosition,
}: Pick<UserSentenceBookSentence, 'sourcePosition'>): JsonObject | undefined {
  const position = parseJson(sourcePosition ?? '')
  return isJsonObject(position) ? position : undefined
}

export const hasNavigableSource = ({
  sourceType,
  sourceId,
}: Pick<UserSentenceBookSentence, 'sourceType' | 'sourceId'>): boolean =>
  sourceType !== null && sourceType !== 'manual' && sourceId !== null
