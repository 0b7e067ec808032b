import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { type ArticlePage, ArticleRepository } from './ArticleRepository'

interface State {
  readonly keyword: string
  readonly status: 'searching' | 'ready' | 'failed'
  readonly ids: readonly string[]
  readonly isHaveNext: boolean
}

const empty: State = { keyword: '', status: 'ready', ids: [], isHaveNext: false }

/** What a search finds among the learner's articles, page by page. */
export class ArticleSearch extends Store<State> {
  static open = ({ get }: Services) => new ArticleSearch(get(ArticleRepository))

  #turn = 0
  #page = 1
  #lastId: string | undefined

  constructor(private readonly repository: Pick<ArticleRepository, 'getArticles'>) {
    super(empty)
  }

  async search(text: string): Promise<void> {
    const keyword = text.trim()
    if (keyword === this.state.keyword && this.state.status !== 'failed') return
    const turn = ++this.#turn
    if (!keyword) return this.update(empty)
    this.update({ keyword, status: 'searching' })
    const answer = await this.repository.getArticles({ keyword })
    if (turn !== this.#turn) return // the learner has typed on
    if (!answer.ok) return this.update({ status: 'failed' })
    this.#page = 1
    this.#show([], answer.value)
  }

  /** False when the next page can't be had. */
  async loadMore(): Promise<boolean> {
    const turn = this.#turn
    const { keyword, ids } = this.state
    const answer = await this.repository.getArticles({ keyword, lastListId: this.#lastId, page: this.#page + 1 })
    if (turn !== this.#turn || !answer.ok) return answer.ok
    this.#page++
    this.#show(ids, answer.value)
    return true
  }

  #show(known: readonly string[], { articles, isHaveNext, lastId }: ArticlePage) {
    this.#lastId = lastId
    const ids = [...new Set([...known, ...articles.map(({ id }) => id)])]
    this.update({ status: 'ready', ids, isHaveNext: isHaveNext && lastId !== undefined })
  }
}
