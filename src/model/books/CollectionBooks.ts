import { logError } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { Learner } from '#/model/session/Learner'
import { Preferences } from '#/platform/Preferences'
import { GlossaryTelemetry } from './GlossaryTelemetry'
import { UserGlossaryBookRepository } from './UserGlossaryBookRepository'

interface State {
  /** The learner's collections: the default one first, then the oldest. */
  readonly userGlossaryBooks: readonly UserGlossaryBook[]
  /** The one that new words go into and the home page lists. */
  readonly currentListBook: UserGlossaryBook | undefined
}

const none: State = { userGlossaryBooks: [], currentListBook: undefined }

const preference = 'current_user_glossary_list_book_id_'

/** The default collection first, then the other collections, then copies of published books; the oldest first. */
export const inOrder = (one: UserGlossaryBook, other: UserGlossaryBook) =>
  Number(other.isDefault) - Number(one.isDefault) ||
  Number(other.type === 'user') - Number(one.type === 'user') ||
  Date.parse(one.createdAt) - Date.parse(other.createdAt)

/** The learner's collections of words, and which of them is in use. */
export class CollectionBooks extends Store<State> {
  static make = ({ get }: Services) =>
    new CollectionBooks(get(UserGlossaryBookRepository), get(Preferences), get(GlossaryTelemetry), get(Learner))

  constructor(
    private readonly repository: UserGlossaryBookRepository,
    private readonly preferences: Pick<Preferences, 'get' | 'set' | 'remove'>,
    private readonly telemetry: Pick<GlossaryTelemetry, 'record'>,
    learner: Pick<Learner, 'subscribe'>,
  ) {
    super(none)
    learner.subscribe(() => this.update(none)) // another learner's books are nobody's business
  }

  /** The one chosen on this device or, without a choice, the default one. Nothing while there is none to be had. */
  async loadCurrentListGlossaryBook(): Promise<UserGlossaryBook | undefined> {
    const { userId } = this.repository
    let book = await this.repository.getChosenGlossaryBook(this.preferences.get(preference + userId))
    if (book?.type === 'system') {
      this.preferences.remove(preference + userId) // nobody adds words to a published book
      book = await this.repository.getOrCreateDefaultGlossaryBook()
    }
    if (userId !== this.repository.userId) return this.state.currentListBook // somebody else uses the app by now
    this.update({ currentListBook: book })
    return book
  }

  async getCurrentListBook(): Promise<UserGlossaryBook | undefined> {
    return this.state.currentListBook ?? this.loadCurrentListGlossaryBook()
  }

  /** @param forceRefresh asks the backend first, for what other devices changed. */
  async loadUserGlossaryBooks({ forceRefresh = false } = {}): Promise<void> {
    if (forceRefresh) await this.repository.fetchUserGlossaryBooks({ forceRemote: true })
    const books = await this.repository.getUserCreatedGlossaryBooks()
    this.update({ userGlossaryBooks: books.toSorted(inOrder) })
  }

  /** False for one that isn't there, isn't a collection or is in use already. */
  async switchListGlossaryBook(id: string): Promise<boolean> {
    const book = await this.repository.getUserGlossaryBook(id)
    if (book?.type !== 'user' || id === this.state.currentListBook?.id) {
      this.telemetry.record('bookSwitch', 'expectedRejection', 'collectionBook')
      return false
    }
    this.preferences.set(preference + this.repository.userId, id)
    this.update({ currentListBook: book })
    this.telemetry.record('bookSwitch', 'completedObserved', 'collectionBook')
    return true
  }

  async createUserGlossaryBook(name: string, description?: string): Promise<UserGlossaryBook | undefined> {
    const book = await this.repository.createUserGlossaryBook(name, description)
    this.telemetry.record('bookLifecycle', book ? 'definiteStageSuccess' : 'ambiguousUnknown', 'createBook')
    if (book) await this.loadUserGlossaryBooks()
    return book
  }

  async updateUserGlossaryBookInfo(id: string, name: string, description?: string): Promise<boolean> {
    const old = await this.repository.getUserGlossaryBook(id)
    const book = old && (await this.repository.updateUserGlossaryBook(old, name, description))
    const outcome = book ? 'definiteStageSuccess' : old ? 'ambiguousUnknown' : 'expectedRejection'
    this.telemetry.record('bookLifecycle', outcome, 'renameBook')
    if (!book) return false
    await this.loadUserGlossaryBooks()
    if (this.state.currentListBook?.id === id) this.update({ currentListBook: book })
    return true
  }

  /** With its words. The default one stays. When the one in use is deleted, the default one takes its place. */
  async deleteUserGlossaryBook(id: string): Promise<boolean> {
    const isDeleted = await this.repository.deleteUserGlossaryBook(id)
    this.telemetry.record('bookLifecycle', isDeleted ? 'definiteStageSuccess' : 'expectedRejection', 'deleteBook')
    if (!isDeleted) {
      logError(`Error deleting glossary book: ${id}`)
      return false
    }
    await this.loadUserGlossaryBooks()
    if (this.state.currentListBook?.id !== id) return true
    this.preferences.remove(preference + this.repository.userId)
    this.update({ currentListBook: undefined })
    await this.loadCurrentListGlossaryBook()
    return true
  }
}
