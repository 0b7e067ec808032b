import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import type { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import { type Found, RepositoryService } from '#/data/synced/RepositoryService'
import { CollectionRepository, type NewCollection } from '#/model/collections/CollectionRepository'
import { ownId } from '#/model/collections/ownId'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { usualDescription, usualName } from './bookTexts'
import { GlossaryBookRepository } from './GlossaryBookRepository'
import { SystemBookWords } from './SystemBookWords'

export type { UserGlossaryBook }

/** What tells which cover a book has; a book of the catalogue itself lacks some of it. */
export type CoveredBook = Pick<UserGlossaryBook, 'coverUrl'> &
  Partial<Pick<UserGlossaryBook, 'type' | 'glossaryBookId'>>

/** Longer lists make requests that servers refuse. */
const mostAtOnce = 100

const idsOf = (found: Found<typeof UserGlossaryBookWord>) => found.ok && String(found.value.map(({ id }) => id))

/** The learner's own word books: collections, and copies of published books. */
export class UserGlossaryBookRepository extends CollectionRepository<typeof UserGlossaryBook, UserGlossaryBook> {
  static make = ({ get }: Services) =>
    new UserGlossaryBookRepository(
      get(RepositoryService),
      get(GlossaryBookRepository),
      get(SystemBookWords),
      get(Clock),
    )

  constructor(
    repository: RepositoryService,
    private readonly catalogue: Pick<GlossaryBookRepository, 'getGlossaryBookById'>,
    private readonly systemWords: SystemBookWords,
    clock: Pick<Clock, 'now'>,
  ) {
    const usual = { name: usualName, description: usualDescription, idName: 'default-word-book' } as const
    super({ model: UserGlossaryBook, items: [UserGlossaryBookWord, 'userGlossaryBookId'], usual }, repository, clock)
  }

  /** The learner's copy of a published book. */
  async getUserGlossaryBookByBookId(glossaryBookId: string): Promise<UserGlossaryBook | undefined> {
    return (await this.getBooks()).find((book) => book.glossaryBookId === glossaryBookId)
  }

  /** The learner's copy of a published book, made when there is none yet, with its words at hand. */
  async insertUserGlossaryBook(book: GlossaryBook): Promise<UserGlossaryBook | undefined> {
    const known = await this.getUserGlossaryBookByBookId(book.id)
    const { name, description, coverUrl, wordCount, filePath } = book
    // Another phone that adds the book makes the same copy: what was learned with it stays with it.
    const id = ownId('word-book', this.userId, book.id)
    const copy = { id, name, description, coverUrl, wordCount, filePath, glossaryBookId: book.id }
    const own =
      known ??
      (await this.save(
        UserGlossaryBook.create({ ...copy, userId: this.userId, isDefault: false, type: 'system' }, this.clock),
      ))
    if (own) await this.systemWords.fetchSystemGlossaryBookWordsIfNeeded(book)
    return own
  }

  /** The default collection begins with its newest word, every other book with its first. Nothing when they can't be had. */
  async getWords(book: UserGlossaryBook, { isReadLocal = false } = {}): Promise<readonly GlossaryWord[] | undefined> {
    if (book.type !== 'user') return this.#getSystemWords(book.glossaryBookId)
    const found = await this.repository.get(
      UserGlossaryBookWord,
      { where: { userGlossaryBookId: book.id }, orderBy: { createdAt: book.isDefault ? 'desc' : 'asc' } },
      { policy: isReadLocal ? 'localOnly' : 'awaitRemoteWhenNoneExist' },
    )
    return found.ok ? found.value.map(({ id, word, createdAt }) => ({ id, word, addTime: createdAt })) : undefined
  }

  /** Those of these words that any of the learner's books holds, as far as its words are on this device. */
  async findWords(words: readonly string[]): Promise<ReadonlySet<string>> {
    if (words.length === 0) return new Set()
    const copies = (await this.getBooks()).filter(({ type }) => type !== 'user')
    const [collected, published] = await Promise.all([
      this.repository.get(UserGlossaryBookWord, { where: { userId: this.userId, word: words } }),
      this.systemWords.findWords(
        copies.map(({ glossaryBookId }) => glossaryBookId),
        words,
      ),
    ])
    return new Set([...(collected.ok ? collected.value : []).map(({ word }) => word), ...published])
  }

  /** Fetches the words of the books that this device has none of yet. True when some have come. */
  async fetchMissingWords(): Promise<boolean> {
    let hasCome = false
    await this.fetchBooks()
    for (const book of await this.getBooks())
      if (!(await this.#hasWordsHere(book)) && (await this.getWords(book))?.length) hasCome = true
    return hasCome
  }

  /** Fetches the words again: as other devices left them or, for a copy, as its publisher has them now. */
  async fetchUserGlossaryBookWords({ id, type, glossaryBookId }: UserGlossaryBook): Promise<void> {
    const isChanged = await (type === 'user' ? this.#fetchWords(id) : this.#fetchSystemWords(glossaryBookId))
    if (isChanged) this.bookChanges.value = { bookId: id, isFetched: true }
  }

  async getWordCount(book: UserGlossaryBook): Promise<number> {
    if (book.wordCount) return book.wordCount
    if (book.type === 'user') return (await this.getWords(book))?.length ?? 0
    return (await this.catalogue.getGlossaryBookById(book.glossaryBookId))?.wordCount ?? 0
  }

  /** A copy has the cover that its publisher gives the book now. */
  async getCoverUrl({ type, glossaryBookId = '', coverUrl }: CoveredBook): Promise<string | null> {
    const published = type === 'system' && (await this.catalogue.getGlossaryBookById(glossaryBookId))
    return published ? published.coverUrl : coverUrl
  }

  /** Whether a book holds a word, in capitals or not. */
  async isWordInGlossaryBook(book: UserGlossaryBook, word: string): Promise<boolean> {
    if (book.type !== 'user') return this.systemWords.hasWord(book.glossaryBookId, word)
    const lower = word.toLowerCase()
    const words = (await this.getWords(book, { isReadLocal: true })) ?? []
    return words.some((other) => other.word.toLowerCase() === lower)
  }

  /**
   * Adds words to a collection that doesn't hold them, and answers with those that are in it now.
   *
   * @param onKept is told of them as soon as they are on this device. The backend may still refuse them.
   */
  async addWordsToGlossaryBook(
    book: UserGlossaryBook,
    words: readonly string[],
    onKept?: (words: readonly GlossaryWord[]) => void,
  ): Promise<readonly GlossaryWord[]> {
    const added: GlossaryWord[] = []
    if (book.type !== 'user') return added
    const now = this.clock.now()
    for (let at = 0; at < words.length; at += mostAtOnce) {
      // A millisecond apart, so that they keep their order.
      const records = words.slice(at, at + mostAtOnce).map((word, index) => {
        const createdAt = new Date(now + at + index).toISOString()
        return UserGlossaryBookWord.create(
          { userId: book.userId, userGlossaryBookId: book.id, word, createdAt },
          this.clock,
        )
      })
      const items = records.map(({ id, word, createdAt }) => ({ id, word, addTime: createdAt }))
      const answer = await this.repository.upsertAll(UserGlossaryBookWord, records, () => onKept?.(items))
      if (answer.ok) added.push(...items)
    }
    if (added.length > 0) this.bookChanges.value = { bookId: book.id }
    return added
  }

  /** Takes words out of a collection, just as they are written there, and answers with those that are gone. */
  async removeWordsFromGlossaryBook(
    book: UserGlossaryBook,
    words: readonly string[],
    onKept?: (words: readonly string[]) => void,
  ): Promise<readonly string[]> {
    const removed: string[] = []
    for (let at = 0; at < words.length; at += mostAtOnce) {
      const word = words.slice(at, at + mostAtOnce)
      const those = { userGlossaryBookId: book.id, userId: book.userId, word }
      const answer = await this.repository.deleteWhere(UserGlossaryBookWord, those, () => onKept?.(word))
      if (answer.ok) removed.push(...word)
    }
    if (removed.length > 0) this.bookChanges.value = { bookId: book.id }
    return removed
  }

  /** Forgets this device's copy of the words; they are fetched again. */
  clearAllGlossaryBookWords() {
    return this.repository.dropLocalData(UserGlossaryBookWord)
  }

  async #hasWordsHere(book: UserGlossaryBook): Promise<boolean> {
    if (book.type !== 'user') return this.systemWords.isHere(book.glossaryBookId)
    return Boolean((await this.getWords(book, { isReadLocal: true }))?.length)
  }

  /** A phone that hasn't seen the book yet has to fetch its words first. */
  async #getSystemWords(glossaryBookId: string): Promise<readonly GlossaryWord[] | undefined> {
    const read = () => this.systemWords.getWordsFromSystemGlossaryBook(glossaryBookId)
    const words = await read()
    if (words.length > 0) return words
    await this.#fetchSystemWords(glossaryBookId)
    const fetched = await read()
    return fetched.length > 0 ? fetched : undefined
  }

  /** True when there are other words than before. */
  async #fetchSystemWords(glossaryBookId: string): Promise<boolean> {
    const book = await this.catalogue.getGlossaryBookById(glossaryBookId)
    return book !== undefined && this.systemWords.fetchSystemGlossaryBookWordsIfNeeded(book)
  }

  /** The same for a collection. */
  async #fetchWords(userGlossaryBookId: string): Promise<boolean> {
    const query = { where: { userGlossaryBookId }, orderBy: { id: 'asc' } } as const
    const before = await this.repository.get(UserGlossaryBookWord, query)
    const found = await this.repository.get(UserGlossaryBookWord, query, { policy: 'awaitRemote' })
    return found.ok && idsOf(found) !== idsOf(before)
  }

  protected make({ id = crypto.randomUUID(), ...book }: NewCollection): UserGlossaryBook {
    return UserGlossaryBook.create({ ...book, id, glossaryBookId: id, type: 'user' }, this.clock)
  }
}
