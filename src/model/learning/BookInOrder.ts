import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { mixText } from '#/base/text/mixText'
import { Databases } from '#/data/databases/Databases'
import type { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import { CurrentBook } from './CurrentBook'
import { inFetchOrder } from './inFetchOrder'

/** A word book with its words in the order in which they are typed or heard. */
export interface OrderedBook extends Pick<UserGlossaryBook, 'id' | 'name' | 'isDefault'> {
  /** A copy of a book of the catalogue. */
  readonly isSystem: boolean
  readonly words: readonly string[]
}

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  /** Null when it holds no words. */
  readonly book: OrderedBook | null
}

/** The word book that the learner learns, in the order of the study settings. Read anew by each page that needs it. */
export class BookInOrder extends Store<State> {
  static open = ({ get }: Services) => {
    const { wordTable } = get(Databases).tables.dictSearchDB
    return new BookInOrder(get(CurrentBook), get(StudySettingsService), (words) => wordTable.getWordFrequencies(words))
  }

  #turn = 0

  constructor(
    private readonly books: Pick<CurrentBook, 'loadCurrentGlossaryBook' | 'getWords'>,
    private readonly settings: Pick<StudySettingsService, 'state'>,
    /** By the words in lower case. */
    private readonly getWordFrequencies: (words: readonly string[]) => Promise<ReadonlyMap<string, number>>,
  ) {
    super({ status: 'loading', book: null })
  }

  async load(): Promise<void> {
    const turn = ++this.#turn
    this.update({ status: 'loading' })
    const state = await this.#read()
    if (turn === this.#turn) this.update(state)
  }

  async #read(): Promise<State> {
    const book = await this.books.loadCurrentGlossaryBook()
    const words = book && (await this.books.getWords(book))
    if (!words) return { status: 'failed', book: null }
    if (words.length === 0) return { status: 'ready', book: null }
    const { wordFetchOrder, randomSeed } = this.settings.state
    const isByFrequency = wordFetchOrder === 'frequency'
    const frequencies = isByFrequency ? await this.getWordFrequencies(words.map(({ word }) => word)) : new Map()
    const rank = (word: string) => mixText(`${randomSeed} ${word}`) // the same each time, until the learner mixes anew
    const mix = (all: typeof words) => all.toSorted((one, other) => rank(one.word) - rank(other.word))
    const sorted = inFetchOrder(words, wordFetchOrder, frequencies, mix)
    const { id, name, isDefault, type } = book
    return {
      status: 'ready',
      book: { id, name, isDefault, isSystem: type === 'system', words: sorted.map(({ word }) => word) },
    }
  }
}
