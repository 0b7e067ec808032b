import { logHandle } from '#/base/log'
import { Store } from '#/base/Store'
import type { Word } from './Word'

interface State {
  readonly status: 'searching' | 'ready' | 'failed'
  /** What the learner typed, without blanks around it. */
  readonly keyword: string
  /** Those of the last search that succeeded; they stay until the next ones are there. */
  readonly words: readonly Word[]
  /** Where none was found: those that are written alike. */
  readonly similarWords: readonly Word[]
}

interface Repository {
  searchWords(text: string): Promise<Word[]>
  findSimilarWords(text: string): Promise<Word[]>
}

/** The words that a search field finds while the learner types. Each field has a search of its own. */
export class WordSearch extends Store<State> {
  #turn = 0

  constructor(private readonly repository: Repository) {
    super({ status: 'ready', keyword: '', words: [], similarWords: [] })
  }

  /** Follows the text of the field. */
  async search(text: string): Promise<void> {
    const keyword = text.trim()
    if (keyword === this.state.keyword) return
    this.update({ keyword })
    await this.refresh()
  }

  /** Searches once more. */
  async refresh(): Promise<void> {
    const turn = ++this.#turn
    const { keyword } = this.state
    this.update({ status: 'searching' })
    try {
      const words = keyword ? await this.repository.searchWords(keyword) : []
      const similarWords = keyword && !words.length ? await this.repository.findSimilarWords(keyword) : []
      if (turn === this.#turn) this.update({ status: 'ready', words, similarWords })
    } catch (exception) {
      logHandle(exception, `The search for "${keyword}" failed`)
      if (turn === this.#turn) this.update({ status: 'failed' })
    }
  }
}
