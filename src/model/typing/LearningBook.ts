import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { Databases } from '#/data/databases/Databases'
import { SupabaseService } from '#/data/hosted/SupabaseService'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import { RepositoryService } from '#/data/synced/RepositoryService'
import { GlossaryBookRepository } from '#/model/books/GlossaryBookRepository'
import { SystemBookWords } from '#/model/books/SystemBookWords'
import { Preferences } from '#/platform/Preferences'
import { mixText } from './mixText'
import type { TypingBook } from './TypingLessons'

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  /** Null when the learner has none, or when it holds no words. */
  readonly book: TypingBook | null
}

interface App {
  readonly repository: Pick<RepositoryService, 'get'>
  readonly catalogue: Pick<GlossaryBookRepository, 'getGlossaryBookById'>
  readonly systemWords: Pick<SystemBookWords, 'getWordsFromSystemGlossaryBook' | 'fetchSystemGlossaryBookWordsIfNeeded'>
  readonly learner: { readonly userId: string | undefined }
  readonly preferences: Pick<Preferences, 'get' | 'getNumber'>
  /** By the words in lower case. */
  readonly getWordFrequencies: (words: readonly string[]) => Promise<ReadonlyMap<string, number>>
}

const policy = { policy: 'awaitRemoteWhenNoneExist' } as const

/** The word book that the learner learns, in the order of the study settings. Read anew by each page that needs it. */
export class LearningBook extends Store<State> {
  static open = ({ get }: Services) => {
    const { wordTable } = get(Databases).tables.dictSearchDB
    return new LearningBook({
      repository: get(RepositoryService),
      catalogue: get(GlossaryBookRepository),
      systemWords: get(SystemBookWords),
      learner: get(SupabaseService).learner,
      preferences: get(Preferences),
      getWordFrequencies: (words) => wordTable.getWordFrequencies(words),
    })
  }

  #turn = 0

  constructor(private readonly app: App) {
    super({ status: 'loading', book: null })
  }

  async load(): Promise<void> {
    const turn = ++this.#turn
    this.update({ status: 'loading' })
    const state = await this.#read()
    if (turn === this.#turn) this.update(state)
  }

  async #read(): Promise<State> {
    const { userId } = this.app.learner
    if (!userId) return { status: 'ready', book: null }
    const books = await this.app.repository.get(UserGlossaryBook, { where: { userId } }, policy)
    if (!books.ok) return { status: 'failed', book: null }
    const chosen = this.app.preferences.get(`current_user_glossary_book_id_${userId}`)
    const book = books.value.find(({ id }) => id === chosen) ?? books.value.find(({ isDefault }) => isDefault)
    if (!book) return { status: 'ready', book: null }
    const words = await this.#getWords(book)
    if (!words) return { status: 'failed', book: null }
    if (words.length === 0) return { status: 'ready', book: null }
    const { id, name, type } = book
    return {
      status: 'ready',
      book: { id, name: name ?? '', isSystem: type === 'system', words: await this.#sort(words) },
    }
  }

  /** As they were added, the oldest first. */
  async #getWords({ id, userId, type, glossaryBookId }: UserGlossaryBook): Promise<readonly string[] | undefined> {
    if (type === 'system') return this.#getSystemWords(glossaryBookId)
    const query = { where: { userId, userGlossaryBookId: id }, orderBy: { createdAt: 'asc', word: 'asc' } } as const
    const words = await this.app.repository.get(UserGlossaryBookWord, query, policy)
    return words.ok ? words.value.map(({ word }) => word) : undefined
  }

  async #getSystemWords(glossaryBookId: string): Promise<readonly string[] | undefined> {
    const { catalogue, systemWords } = this.app
    let words = await systemWords.getWordsFromSystemGlossaryBook(glossaryBookId)
    if (words.length === 0) {
      const book = await catalogue.getGlossaryBookById(glossaryBookId)
      if (!book || !(await systemWords.fetchSystemGlossaryBookWordsIfNeeded(book))) return undefined
      words = await systemWords.getWordsFromSystemGlossaryBook(glossaryBookId)
    }
    return words.map(({ word }) => word)
  }

  async #sort(words: readonly string[]): Promise<readonly string[]> {
    const order = this.app.preferences.get('word_fetch_order')?.replace('WordFetchOrderOption.', '')
    const sortBy = (rank: (word: string) => number) => words.toSorted((one, other) => rank(one) - rank(other))
    if (order === 'reverse') return words.toReversed()
    if (order === 'alphabetical') {
      const compare = (one: string, other: string) => (one < other ? -1 : one > other ? 1 : 0)
      return words.toSorted((one, other) => compare(one.toLowerCase(), other.toLowerCase()))
    }
    if (order === 'random') {
      const seed = this.app.preferences.getNumber('word_random_seed') ?? 0
      return sortBy((word) => mixText(`${seed} ${word}`))
    }
    if (order !== 'frequency') return words
    const frequencies = await this.app.getWordFrequencies(words)
    return sortBy((word) => -(frequencies.get(word.trim().toLowerCase()) ?? 0))
  }
}
