import type { Services } from '#/base/Services'
import { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import { GlossaryBookRepository } from '#/model/books/GlossaryBookRepository'
import { GlossaryProvider } from '#/model/books/GlossaryProvider'
import { GlossaryWordOptionsRepository } from '#/model/books/GlossaryWordOptionsRepository'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { LearningDay } from './LearningDay'
import { UserWordLearningRepository } from './UserWordLearningRepository'

/** Fetches again all that belongs to the learner's words, when something on this phone doesn't look right. */
export class LearningRepair {
  static make = ({ get }: Services) =>
    new LearningRepair({
      learning: get(LearningDay),
      glossary: get(GlossaryProvider),
      progress: get(UserWordLearningRepository),
      catalogue: get(GlossaryBookRepository),
      books: get(UserGlossaryBookRepository),
      options: get(GlossaryWordOptionsRepository),
    })

  constructor(
    private readonly app: {
      readonly learning: Pick<LearningDay, 'state' | 'refreshData'>
      readonly glossary: Pick<GlossaryProvider, 'refreshData'>
      readonly progress: Pick<UserWordLearningRepository, 'fetchAllAnew'>
      readonly catalogue: Pick<GlossaryBookRepository, 'getGlossaryBookById'>
      readonly books: Pick<UserGlossaryBookRepository, 'userId' | 'insertUserGlossaryBook'>
      readonly options: Pick<GlossaryWordOptionsRepository, 'clearWordOptions' | 'fetchGlossaryWordOptionsByWords'>
    },
  ) {}

  /** False when it couldn't be done: the learner's records are then as they were. */
  async sync(): Promise<boolean> {
    const isDone = (await this.#fetchRecords()) && (await this.#fetchOptions())
    await Promise.all([this.app.learning.refreshData(), this.app.glossary.refreshData()])
    return isDone
  }

  async #fetchRecords(): Promise<boolean> {
    const { learning, progress, catalogue, books } = this.app
    const book = learning.state.currentGlossaryBook
    const isDone = await progress.fetchAllAnew([
      { model: GlossaryBook, query: {} },
      { model: UserGlossaryBook, query: { where: { userId: books.userId } } },
      { model: UserGlossaryBookWord, query: { where: { userGlossaryBookId: book?.id ?? '' } } },
    ])
    const published = isDone && book?.type === 'system' && (await catalogue.getGlossaryBookById(book.glossaryBookId))
    if (published) await books.insertUserGlossaryBook(published) // with its words, should there be newer ones
    return isDone
  }

  /** The answers to choose from. Other words get theirs when they are asked. */
  async #fetchOptions(): Promise<boolean> {
    const { learning, options } = this.app
    const words = learning.state.tasks.all.map(({ word }) => word)
    await options.clearWordOptions()
    return options.fetchGlossaryWordOptionsByWords(words, { isForce: true })
  }
}
