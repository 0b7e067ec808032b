import type { UserSentenceBookSentence } from './UserSentenceBookRepository'

/** What the sentence player is opened with: the argument of "/sentence/player". */
export interface SentencePlayerParams {
  readonly sentences: readonly UserSentenceBookSentence[]
  /** Where it begins; without it, where the learner stopped the last time with the same sentences. */
  readonly initialIndex?: number
  /** "article" plays them from the article's own recording. */
  readonly sourceMode: 'library' | 'article'
  readonly articleId?: string
  readonly articleTitle?: string
  readonly articleEnTitle?: string
  readonly isFromKnowledgePage?: boolean
  /** The folder that they are of. */
  readonly bookId?: string
  readonly bookName?: string
}

/** What its opener gets when the player is left, however that happens. */
export interface SentencePlayerPopResult {
  /** Of the sentence that was in sight last. */
  readonly currentIndex: number
}
