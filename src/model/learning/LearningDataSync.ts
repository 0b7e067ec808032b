import type { Services } from '#/base/Services'
import { GlossaryBookRepository } from '#/model/books/GlossaryBookRepository'
import { GlossaryWordOptionsRepository } from '#/model/books/GlossaryWordOptionsRepository'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { GlossaryWordLearningProvider } from './GlossaryWordLearningProvider'
import { UserWordLearningRepository } from './UserWordLearningRepository'

/** Fetches again all that belongs to the learner's words, when something on this phone doesn't look right. */
export class LearningDataSync {
  static make = ({ get }: Services) =>
    new LearningDataSync(
      get(GlossaryWordLearningProvider),
      get(GlossaryBookRepository),
      get(UserGlossaryBookRepository),
      get(UserWordLearningRepository),
      get(GlossaryWordOptionsRepository),
    )

  constructor(
    private readonly learning: Pick<GlossaryWordLearningProvider, 'state' | 'refreshData'>,
    private readonly catalogue: Pick<GlossaryBookRepository, 'fetchGlossaryBooks' | 'getGlossaryBookById'>,
    private readonly books: Pick<
      UserGlossaryBookRepository,
      'fetchUserGlossaryBooks' | 'fetchUserGlossaryBookWords' | 'insertUserGlossaryBook'
    >,
    private readonly progress: Pick<UserWordLearningRepository, 'fetchUserWordLearningData'>,
    private readonly options: Pick<
      GlossaryWordOptionsRepository,
      'clearWordOptions' | 'fetchGlossaryWordOptionsByWords'
    >,
  ) {}

  /** False when some of it couldn't be had. What was here stays then, and the day is read anew from it. */
  async sync(): Promise<boolean> {
    const isDone = (await this.#fetchBooks()) && (await this.#fetchProgress()) && (await this.#fetchOptions())
    await this.learning.refreshData()
    return isDone
  }

  async #fetchBooks(): Promise<boolean> {
    if (!(await this.catalogue.fetchGlossaryBooks({ forceRemote: true }))) return false
    const found = await this.books.fetchUserGlossaryBooks({ forceRemote: true })
    if (!found.ok || found.isOld) return false
    const book = this.learning.state.currentGlossaryBook
    if (book?.type === 'user') return this.books.fetchUserGlossaryBookWords(book)
    const published = book && (await this.catalogue.getGlossaryBookById(book.glossaryBookId))
    if (published) await this.books.insertUserGlossaryBook(published) // with its words, should there be newer ones
    return true
  }

  #fetchProgress(): Promise<boolean> {
    return this.progress.fetchUserWordLearningData({ isForce: true })
  }

  /** The other words get theirs when they are asked. */
  async #fetchOptions(): Promise<boolean> {
    const words = this.learning.state.orderedLearningTasks.map(({ word }) => word)
    await this.options.clearWordOptions()
    return this.options.fetchGlossaryWordOptionsByWords(words, { isForce: true })
  }
}
