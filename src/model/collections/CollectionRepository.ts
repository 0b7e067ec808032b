import type { Clock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import type { Query } from '#/data/synced/Query'
import type { Found, RepositoryService } from '#/data/synced/RepositoryService'
import type { RecordOf, SyncedModel } from '#/data/synced/SyncedModel'
import { ownId } from './ownId'

/** What the learner's collections have in common, whatever they hold. */
export interface Collection {
  readonly id: string
  readonly userId: string
  readonly name: string | null
  readonly description: string | null
  /** The one for all that has no other place. It can't be deleted. */
  readonly isDefault: boolean
  readonly createdAt: string
}

export interface NewCollection {
  readonly id?: string
  readonly userId: string
  readonly name: string
  readonly description: string | null
  readonly isDefault: boolean
}

/** The records of a kind of collections. */
interface Kind<Model extends SyncedModel> {
  readonly model: Model
  /** What they hold, and the field in which it names its collection. */
  readonly items: readonly [model: SyncedModel, bookId: string]
  /** The default one as it is made. Its id follows from `idName` and the learner. */
  readonly usual: { readonly name: string; readonly description: string; readonly idName: Parameters<typeof ownId>[0] }
}

interface BookChange {
  readonly bookId: string
  /** Another phone had made it, and it has just come here. */
  readonly isFetched?: boolean
}

const isDefault = (book: Collection) => book.isDefault

/** The learner's own collections of one kind, on this device and in the hosted backend. */
export abstract class CollectionRepository<Model extends SyncedModel, Book extends RecordOf<Model> & Collection> {
  /** The latest of the learner's books that has got another name or holds something else, for those who show or learn it. */
  readonly bookChanges = new ValueStore<BookChange | undefined>(undefined)

  #defaultBook: { readonly userId: string; readonly book: Promise<Book | undefined> } | undefined

  constructor(
    private readonly kind: Kind<Model>,
    protected readonly repository: RepositoryService,
    protected readonly clock: Pick<Clock, 'now'>,
  ) {}

  /** Empty while nobody is known to the hosted backend. */
  get userId(): string {
    return this.repository.userId
  }

  /** As this device knows them. */
  async getBooks(): Promise<readonly Book[]> {
    return this.#booksOf(await this.#find({ userId: this.userId }))
  }

  async getBook(id: string): Promise<Book | undefined> {
    return this.#booksOf(await this.#find({ id }))[0]
  }

  /** Brings this device's copy up to date; without `forceRemote` only when it is empty. */
  fetchBooks({ forceRemote = false } = {}): Promise<Found<Model>> {
    return this.#find({ userId: this.userId }, forceRemote ? 'awaitRemote' : 'awaitRemoteWhenNoneExist')
  }

  /** The book that the learner has chosen. The default collection takes the place of one that was deleted. */
  async getChosenBook(id = ''): Promise<Book | undefined> {
    const chosen = await this.getBook(id)
    if (chosen) return chosen
    const usual = await this.getOrCreateDefaultBook() // on a phone without any books, it comes with all others
    return (await this.getBook(id)) ?? usual
  }

  /**
   * The collection for all that has no other place. It is made only after the backend has said that there is none: with two
   * of them, what the learner collects would be divided.
   */
  getOrCreateDefaultBook(): Promise<Book | undefined> {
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

  async createBook(name: string, description: string | null = null): Promise<Book | undefined> {
    const { userId } = this
    return userId ? this.save(this.make({ userId, name, description, isDefault: false })) : undefined
  }

  /** Without a description the old one stays; an empty one replaces it. */
  async updateBook(book: Book, name: string, description?: string): Promise<Book | undefined> {
    const updatedAt = new Date(this.clock.now()).toISOString()
    const saved = await this.save({ ...book, name, description: description ?? book.description, updatedAt })
    if (saved) this.bookChanges.value = { bookId: book.id }
    return saved
  }

  /** With all that it holds. False when it couldn't be deleted, as the default one never can. */
  async deleteBook(id: string): Promise<boolean> {
    const book = await this.getBook(id)
    if (!book || book.isDefault) return false
    const answer = await this.repository.delete(this.kind.model, book)
    if (!answer.ok) return false
    // The backend has deleted what was in it together with the book, this device hasn't.
    const [model, bookId] = this.kind.items
    await this.repository.deleteWhere(model, { [bookId]: id, userId: book.userId })
    this.bookChanges.value = { bookId: id }
    return true
  }

  /** A new collection, which isn't kept yet. */
  protected abstract make(book: NewCollection): Book

  protected async save(book: Book): Promise<Book | undefined> {
    const answer = await this.repository.upsert(this.kind.model, book)
    return answer.ok ? book : undefined
  }

  #find(where: Partial<Collection>, policy: 'localOnly' | 'awaitRemote' | 'awaitRemoteWhenNoneExist' = 'localOnly') {
    return this.repository.get(this.kind.model, { where } as Query<RecordOf<Model>>, { policy })
  }

  #booksOf(found: Found<Model>): readonly Book[] {
    return found.ok ? (found.value as readonly Book[]) : []
  }

  async #findOrCreateDefaultBook(userId: string): Promise<Book | undefined> {
    const local = (await this.getBooks()).find(isDefault)
    if (local) return local
    const found = await this.fetchBooks({ forceRemote: true })
    if (!found.ok || found.isOld || userId !== this.userId) return undefined
    const { idName, ...texts } = this.kind.usual
    // Two new devices may do this at the same moment: they then make the same one.
    const id = ownId(idName, userId)
    return this.#booksOf(found).find(isDefault) ?? this.save(this.make({ ...texts, id, userId, isDefault: true }))
  }
}
