import { Clock } from '#/base/Clock'
import { generateNamedUuid } from '#/base/digests'
import type { Services } from '#/base/Services'
import { ValueStore } from '#/base/Store'
import type { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import { type Found, type RepositoryPolicy, RepositoryService } from '#/data/synced/RepositoryService'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { usualDescription, usualName } from './bookTexts'
import { GlossaryBookRepository } from './GlossaryBookRepository'
import { SystemBookWords } from './SystemBookWords'

export type { UserGlossaryBook }

/** Longer lists make requests that servers refuse. */
const mostAtOnce = 100

const idsOf = (found: Found<typeof UserGlossaryBookWord>) => found.ok && String(found.value.map(({ id }) => id))

const isDefault = (book: UserGlossaryBook) => book.isDefault

/** The learner's own word books: collections, and copies of published books. */
export class UserGlossaryBookRepository {
  static make = ({ get }: Services) =>
    new UserGlossaryBookRepository(
      get(RepositoryService),
      get(GlossaryBookRepository),
      get(SystemBookWords),
      get(Clock),
    )

  /** The latest of the learner's books that has got another name or other words, for those who show or learn it. */
  readonly bookChanges = new ValueStore<{ readonly bookId: string } | undefined>(undefined)

  #defaultBook: { readonly userId: string; readonly book: Promise<UserGlossaryBook | undefined> } | undefined

  constructor(
    private readonly repository: RepositoryService,
    private readonly catalogue: Pick<GlossaryBookRepository, 'getGlossaryBookById'>,
    private readonly systemWords: SystemBookWords,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  /** Empty while nobody is known to the hosted backend. */
  get userId(): string {
    return this.repository.userId
  }

  async getUserGlossaryBooks(): Promise<readonly UserGlossaryBook[]> {
    const found = await this.#findBooks('localOnly')
    return found.ok ? found.value : []
  }

  /** Brings this device's copy up to date; without `forceRemote` only when it is empty. */
  fetchUserGlossaryBooks({ forceRemote = false } = {}): Promise<Found<typeof UserGlossaryBook>> {
    return this.#findBooks(forceRemote ? 'awaitRemote' : 'awaitRemoteWhenNoneExist')
  }

  async getUserGlossaryBook(id: string): Promise<UserGlossaryBook | undefined> {
    const found = await this.repository.get(UserGlossaryBook, { where: { id } })
    return found.ok ? found.value[0] : undefined
  }

  /** The book that the learner has chosen. The default collection takes the place of one that was deleted. */
  async getChosenGlossaryBook(id = ''): Promise<UserGlossaryBook | undefined> {
    const chosen = await this.getUserGlossaryBook(id)
    if (chosen) return chosen
    const usual = await this.getOrCreateDefaultGlossaryBook() // on a phone without any books, it comes with all others
    return (await this.getUserGlossaryBook(id)) ?? usual
  }

  /** The learner's copy of a published book. */
  async getUserGlossaryBookByBookId(glossaryBookId: string): Promise<UserGlossaryBook | undefined> {
    return (await this.getUserGlossaryBooks()).find((book) => book.glossaryBookId === glossaryBookId)
  }

  /** The collections, the default one among them. */
  async getUserCreatedGlossaryBooks(): Promise<readonly UserGlossaryBook[]> {
    return (await this.getUserGlossaryBooks()).filter(({ type }) => type === 'user')
  }

  /**
   * The collection for words without another place. It is made only after the backend has said that there is none: with two
   * of them, the learner's words would be divided.
   */
  getOrCreateDefaultGlossaryBook(): Promise<UserGlossaryBook | undefined> {
    const { userId } = this
    if (!userId) return Promise.resolve(undefined)
    if (this.#defaultBook?.userId !== userId) {
      const book = this.#findOrCreateDefaultBook(userId).finally(() => {
        if (this.#defaultBook?.book === book) this.#defaultBook = undefined
      })
      this.#defaultBook = { userId, book }
    }
    return this.#defaultBook.book
  }

  async createUserGlossaryBook(name: string, description: string | null = null): Promise<UserGlossaryBook | undefined> {
    const { userId } = this
    return userId ? this.#save(this.#makeCollection({ userId, name, description, isDefault: false })) : undefined
  }

  /** Without a description the old one stays; an empty one replaces it. */
  async updateUserGlossaryBook(
    book: UserGlossaryBook,
    name: string,
    description?: string,
  ): Promise<UserGlossaryBook | undefined> {
    const updatedAt = new Date(this.clock.now()).toISOString()
    const saved = await this.#save({ ...book, name, description: description ?? book.description, updatedAt })
    if (saved) this.bookChanges.value = { bookId: book.id }
    return saved
  }

  /** With its words. False when it couldn't be deleted, as the default one never can. */
  async deleteUserGlossaryBook(id: string): Promise<boolean> {
    const book = await this.getUserGlossaryBook(id)
    if (!book || book.isDefault) return false
    const answer = await this.repository.delete(UserGlossaryBook, book)
    if (!answer.ok) return false
    // The backend has deleted them with their book, this device hasn't.
    await this.repository.deleteWhere(UserGlossaryBookWord, { userGlossaryBookId: id, userId: book.userId })
    this.bookChanges.value = { bookId: id }
    return true
  }

  /** The learner's copy of a published book, made when there is none yet, with its words at hand. */
  async insertUserGlossaryBook(book: GlossaryBook): Promise<UserGlossaryBook | undefined> {
    const known = await this.getUserGlossaryBookByBookId(book.id)
    const { name, description, coverUrl, wordCount, filePath } = book
    // Another phone that adds the book makes the same copy: what was learned with it stays with it.
    const id = generateNamedUuid(`tavrino:word-book:${this.userId}:${book.id}`)
    const copy = { id, name, description, coverUrl, wordCount, filePath, glossaryBookId: book.id }
    const own =
      known ??
      (await this.#save(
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

  /** Fetches the words again: as other devices left them or, for a copy, as its publisher has them now. */
  async fetchUserGlossaryBookWords({ id, type, glossaryBookId }: UserGlossaryBook): Promise<void> {
    const isChanged = await (type === 'user' ? this.#fetchWords(id) : this.#fetchSystemWords(glossaryBookId))
    if (isChanged) this.bookChanges.value = { bookId: id }
  }

  async getWordCount(book: UserGlossaryBook): Promise<number> {
    if (book.wordCount) return book.wordCount
    if (book.type === 'user') return (await this.getWords(book))?.length ?? 0
    return (await this.catalogue.getGlossaryBookById(book.glossaryBookId))?.wordCount ?? 0
  }

  async getCoverUrl(book: UserGlossaryBook): Promise<string | null> {
    if (book.isDefault || book.type === 'user') return book.coverUrl
    return (await this.catalogue.getGlossaryBookById(book.glossaryBookId))?.coverUrl ?? null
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

  #findBooks(policy: RepositoryPolicy) {
    return this.repository.get(UserGlossaryBook, { where: { userId: this.userId } }, { policy })
  }

  async #findOrCreateDefaultBook(userId: string): Promise<UserGlossaryBook | undefined> {
    const local = (await this.getUserGlossaryBooks()).find(isDefault)
    if (local) return local
    const found = await this.fetchUserGlossaryBooks({ forceRemote: true })
    if (!found.ok || found.isOld || userId !== this.userId) return undefined
    const book = { userId, name: usualName, description: usualDescription, isDefault: true }
    // Two new devices may do this at the same moment: they then make the same one.
    const id = generateNamedUuid(`tavrino:default-word-book:${userId}`)
    return found.value.find(isDefault) ?? this.#save({ ...this.#makeCollection(book), id, glossaryBookId: id })
  }

  #makeCollection(book: Pick<UserGlossaryBook, 'userId' | 'name' | 'description' | 'isDefault'>): UserGlossaryBook {
    return UserGlossaryBook.create({ ...book, glossaryBookId: crypto.randomUUID(), type: 'user' }, this.clock)
  }

  async #save(book: UserGlossaryBook): Promise<UserGlossaryBook | undefined> {
    const answer = await this.repository.upsert(UserGlossaryBook, book)
    return answer.ok ? answer.value : undefined
  }
}
