import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets, isSameVersion } from '#/model/articles/ArticleAssets'
import { ArticleMedia } from '#/model/articles/ArticleMedia'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  readonly sentences: readonly ArticleSentence[]
  /** The version of the article that they are of. */
  readonly article?: Article
}

const isThere = (address: string | null) => Boolean(address?.trim())

/** The sentences of an article. What was shown stays until there is something newer. */
export class Transcript extends Store<State> {
  static open = ({ get }: Services, article?: Article) => {
    const assets = get(ArticleAssets)
    return new Transcript(assets, get(ArticleMedia), article && assets.getRecentSentences(article))
  }

  #turn = 0

  constructor(
    private readonly assets: Pick<ArticleAssets, 'getSentences' | 'onSentencesChange'>,
    private readonly media: Pick<ArticleMedia, 'getMediaUrl'>,
    /** What is at hand. Whether there is something newer turns out with the first load. */
    sentences: readonly ArticleSentence[] = [],
  ) {
    super({ status: sentences.length > 0 ? 'ready' : 'loading', sentences, article: undefined })
  }

  /** The server has corrected the text of the version that is shown. */
  protected override watched(): Off {
    return this.assets.onSentencesChange((id) => {
      const { article } = this.state
      if (article?.id === id) void this.load(article)
    })
  }

  /** Follows the news of an article; a title alone changes nothing. */
  async follow(article: Article) {
    const { article: before, status } = this.state
    if (before && (isSameVersion(before, article) || !this.#isWhole(article, before))) return
    await (status === 'failed' ? this.retry(article) : this.load(article))
  }

  /** For a learner who waits for it, and wants to see that. */
  retry(article: Article) {
    this.update({ status: 'loading' })
    return this.load(article)
  }

  /** What has failed stays so until there is something. */
  async load(article: Article) {
    const turn = ++this.#turn
    const sentences = await this.assets.getSentences(article).catch(() => undefined)
    if (turn !== this.#turn) return
    if (!sentences?.length) return this.state.status === 'loading' && this.update({ status: 'failed' })
    const shown = this.state.sentences
    const isSame = sentences === shown || JSON.stringify(sentences) === JSON.stringify(shown)
    this.update({ status: 'ready', article, ...(!isSame && { sentences }) })
  }

  /** While an article is made anew, the server may have only a part of it. */
  #isWhole(article: Article, before: Article): boolean {
    const isTextThere = isThere(article.sentencesUrl) && (isThere(article.subtitleUrl) || !isThere(before.subtitleUrl))
    return isTextThere && this.media.getMediaUrl(article) !== undefined
  }
}
