import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets, getAssetVersionKey } from '#/model/articles/ArticleAssets'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  readonly sentences: readonly ArticleSentence[]
  /** The version of the article that they are of. */
  readonly article?: Article
}

const isThere = (address: string | null) => Boolean(address?.trim())

/** While an article is made anew, the server may have only a part of it. */
const isWhole = (article: Article, before: Article | undefined) =>
  isThere(article.sentencesUrl) && (isThere(article.subtitleUrl) || !isThere(before?.subtitleUrl ?? null))

/** The sentences of an article. What was shown stays until there is something newer. */
export class Transcript extends Store<State> {
  static open = ({ get }: Services) => new Transcript(get(ArticleAssets))

  #turn = 0

  constructor(private readonly assets: Pick<ArticleAssets, 'getSentences'>) {
    super({ status: 'loading', sentences: [], article: undefined })
  }

  /** Follows the news of an article; a title alone changes nothing. */
  async follow(article: Article) {
    const { article: before, status } = this.state
    if (before && (getAssetVersionKey(before) === getAssetVersionKey(article) || !isWhole(article, before))) return
    if (status === 'failed') this.update({ status: 'loading' })
    await this.load(article)
  }

  async load(article: Article) {
    const turn = ++this.#turn
    const sentences = await this.assets.getSentences(article).catch(() => undefined)
    if (turn !== this.#turn) return
    if (!sentences?.length) return this.state.status === 'loading' && this.update({ status: 'failed' })
    const isSame = JSON.stringify(sentences) === JSON.stringify(this.state.sentences)
    this.update({ status: 'ready', article, ...(!isSame && { sentences }) })
  }
}
