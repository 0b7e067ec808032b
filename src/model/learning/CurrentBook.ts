import { logError } from '#/base/log'
import type { Services } from '#/base/Services'
import type { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import type { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { StudySettingsGuideService } from '#/model/settings/StudySettingsGuideService'
import { Preferences } from '#/platform/Preferences'
import { LearningEvents } from './LearningEvents'
import { UserWordLearningRepository } from './UserWordLearningRepository'

export type GlossaryBookSwitchResult = 'success' | 'alreadyCurrent' | 'bookNotFound' | 'error'

const preference = 'current_user_glossary_book_id_'

/** Which of the learner's books is learned: one at a time, a collection or a copy of a published book. */
export class CurrentBook {
  static make = ({ get }: Services) =>
    new CurrentBook(
      get(UserGlossaryBookRepository),
      get(UserWordLearningRepository),
      get(Preferences),
      get(StudySettingsGuideService),
      get(LearningEvents),
    )

  constructor(
    private readonly books: UserGlossaryBookRepository,
    private readonly progress: Pick<UserWordLearningRepository, 'getLatestBookId'>,
    private readonly preferences: Pick<Preferences, 'get' | 'set'>,
    private readonly guide: Pick<StudySettingsGuideService, 'markGuideCompleted'>,
    private readonly events: Pick<LearningEvents, 'tell'>,
  ) {}

  /** Whether the learner learns a book already. Nothing when that can't be known. */
  async isChosen(): Promise<boolean | undefined> {
    const id = await this.#findChoice()
    return id === undefined ? undefined : id !== null
  }

  /** The one chosen on this phone. A new phone goes on with the last one, and a new learner with the default collection. */
  async loadCurrentGlossaryBook(): Promise<UserGlossaryBook | undefined> {
    return this.books.getChosenBook((await this.#findChoice()) ?? undefined)
  }

  getWords(book: UserGlossaryBook) {
    return this.books.getWords(book)
  }

  /** Brings the words up to date. Whoever follows `bookChanges` hears of new ones. */
  refreshWords(book: UserGlossaryBook): Promise<void> {
    return this.books.fetchUserGlossaryBookWords(book)
  }

  /** Another book of the learner's. */
  async switchUserGlossaryBook(id: string): Promise<GlossaryBookSwitchResult> {
    if (id === (await this.loadCurrentGlossaryBook())?.id) {
      this.events.tell({ step: 'bookKept', isDone: true })
      return 'alreadyCurrent'
    }
    const book = (await this.books.getBook(id)) ?? (await this.#fetchUserBook(id))
    if (!book) {
      this.events.tell({ step: 'bookChosen', isDone: false })
      return 'bookNotFound'
    }
    await this.refreshWords(book)
    return this.#choose(book)
  }

  /** A published book, of which the learner gets a copy. */
  async switchGlossaryBook(book: GlossaryBook): Promise<GlossaryBookSwitchResult> {
    const copy = await this.books.insertUserGlossaryBook(book)
    if (copy) return this.#choose(copy)
    logError(`Error switching glossary book: ${book.id}`)
    this.events.tell({ step: 'bookCopied', isDone: false })
    return 'error'
  }

  /** Null when there is none yet. */
  async #findChoice(): Promise<string | null | undefined> {
    const { userId } = this.books
    const chosen = () => this.preferences.get(preference + userId)
    const latest = chosen() === undefined ? await this.progress.getLatestBookId() : undefined
    if (userId !== this.books.userId) return this.#findChoice() // somebody else has come
    if (latest && chosen() === undefined) {
      this.preferences.set(preference + userId, latest)
      this.guide.markGuideCompleted(latest) // how to learn it was asked on the other phone
    }
    return chosen() ?? latest
  }

  async #fetchUserBook(id: string): Promise<UserGlossaryBook | undefined> {
    await this.books.fetchBooks({ forceRemote: true })
    return this.books.getBook(id)
  }

  /** Not a book whose words can't be had, as in a tunnel: the old one goes on. */
  async #choose(book: UserGlossaryBook): Promise<GlossaryBookSwitchResult> {
    if (!(await this.books.getWords(book))) {
      this.events.tell({ step: 'bookChosen', isDone: false })
      return 'error'
    }
    this.preferences.set(preference + this.books.userId, book.id)
    this.events.tell({ step: 'bookChosen', isDone: true })
    return 'success'
  }
}
