import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { GlossaryWord } from '#/model/words/GlossaryWord'
import { LearningDay } from './LearningDay'
import { type LearningStatus, learningStatuses } from './LearningStatus'
import { UserWordLearningRepository } from './UserWordLearningRepository'

/** All words of a book, or those with one status. */
export type WordGroup = 'all' | LearningStatus
export const wordGroups = ['all', ...(Object.keys(learningStatuses) as LearningStatus[])] as const

type Words = readonly GlossaryWord[]

interface State {
  readonly status: 'loading' | 'ready' | 'failed'
  /** In the order of their letters. */
  readonly groups: Readonly<Record<WordGroup, Words>>
}

interface App {
  readonly books: Pick<UserGlossaryBookRepository, 'getWords'>
  readonly statuses: Pick<UserWordLearningRepository, 'getAllLearningStatuses'>
  readonly learning: Pick<LearningDay, 'resetWordLearningFromList'>
}

const group = (all: Words) =>
  Object.fromEntries(
    wordGroups.map((name) => [
      name,
      name === 'all' ? all : all.filter((word) => GlossaryWord.getLearningStatus(word) === name),
    ]),
  ) as Record<WordGroup, Words>

/** The words of a book by how far the learner is with them. */
export class WordsByStatus extends Store<State> {
  static open = ({ get }: Services, book: UserGlossaryBook) =>
    new WordsByStatus(book, {
      books: get(UserGlossaryBookRepository),
      statuses: get(UserWordLearningRepository),
      learning: get(LearningDay),
    })

  constructor(
    private readonly book: UserGlossaryBook,
    private readonly app: App,
  ) {
    super({ status: 'loading', groups: group([]) })
  }

  async load(): Promise<void> {
    const [words, statuses] = await Promise.all([
      this.app.books.getWords(this.book),
      this.app.statuses.getAllLearningStatuses(),
    ])
    if (!words || !statuses) return this.update({ status: 'failed' })
    // The rest of thousands of records needn't stay in memory.
    const byWord = new Map(statuses.map(({ word, learningStatus }) => [word, { learningStatus }]))
    const all = words.map((word) => ({ ...word, status: byWord.get(word.word) }))
    this.update({
      status: 'ready',
      groups: group(all.sort((one, other) => (one.word < other.word ? -1 : one.word > other.word ? 1 : 0))),
    })
  }

  /** Has a word learned anew. It changes its group at once, and goes back when that can't be kept: then the answer is false. */
  async relearn({ word, status }: GlossaryWord): Promise<boolean> {
    this.#setStatus(word, { learningStatus: 'unseen' })
    const isReset = await this.app.learning.resetWordLearningFromList(word)
    if (!isReset) this.#setStatus(word, status)
    return isReset
  }

  #setStatus(word: string, status: GlossaryWord['status']) {
    this.update({
      groups: group(this.state.groups.all.map((item) => (item.word === word ? { ...item, status } : item))),
    })
  }
}
