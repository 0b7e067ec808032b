import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import type { ArticleLesson } from './ArticleLesson'
import type { HeardPlace } from './HeardPlace'

/** An article on its page, with what is played of it. */
export interface Studied {
  readonly article: Article
  readonly sentences: readonly ArticleSentence[]
  readonly lesson: ArticleLesson
  readonly place: HeardPlace
}

/** The same for an exercise that covers the page for a while. */
export interface Practised extends Studied {
  /** The learner is back at the article. */
  readonly onReturn: () => void
}
