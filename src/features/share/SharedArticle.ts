import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { ArticleRepository } from '#/model/articles/ArticleRepository'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { ArticleStore } from '#/model/articles/ArticleStore'

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  readonly article?: Article
  readonly sentences: readonly ArticleSentence[]
}

/** An article and its text, for the pages that make a picture of them. */
export class SharedArticle extends Store<State> {
  static open = ({ get }: Services, id: string) =>
    new SharedArticle(get(ArticleStore), get(ArticleRepository), get(ArticleAssets), id)

  constructor(
    private readonly store: Pick<ArticleStore, 'get'>,
    private readonly repository: Pick<ArticleRepository, 'getStudyArticleById'>,
    private readonly assets: Pick<ArticleAssets, 'getSentences'>,
    private readonly id: string,
  ) {
    super({ status: 'loading', sentences: [] })
  }

  async load() {
    this.update({ status: 'loading' })
    const article = this.store.get(this.id) ?? (await this.#ask())
    const sentences = article?.sentencesUrl ? await this.assets.getSentences(article).catch(() => undefined) : []
    this.update(article && sentences ? { status: 'ready', article, sentences } : { status: 'failed' })
  }

  async #ask(): Promise<Article | undefined> {
    const answer = await this.repository.getStudyArticleById(this.id)
    return answer.ok ? answer.value : undefined
  }
}
