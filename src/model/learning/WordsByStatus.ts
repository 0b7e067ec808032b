import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import type { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookRepository } from '#/model/books/UserGlossaryBookRepository'
import { GlossaryWord } from '#/model/words/GlossaryWord'
import { LearningDay } from './LearningDay'
import { type LearningStatus, learningStatuses } from './LearningStatus'
import { UserWordLearningRepository } from './UserWordLearningRepository'

/** All words of a book, those with one status, or those of a day, some of which may be from other books. */
export type WordGroup = 'all' | 'day' | LearningStatus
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

const group = (all: Words, day: Words) => {
  const byStatus = wordGroups.map((name) => [
    name,
    name === 'all' ? all : all.filter((word) => GlossaryWord.getLearningStatus(word) === name),
  ])
  return { ...Object.fromEntries(byStatus), day } as Record<WordGroup, Words>
}

/** The words of a book by how far the learner is with them. */
export class WordsByStatus extends Store<State> {
  static open = ({ get }: Services, book: UserGlossaryBook, wordsOfDay: readonly string[] = []) => {
    return new WordsByStatus(book, wordsOfDay, {
      books: get(UserGlossaryBookRepository),
      statuses: get(UserWordLearningRepository),
      learning: get(LearningDay),
    })
  }

  constructor(
    private readonly book: UserGlossaryBook,
    private readonly wordsOfDay: readonly string[],
    private readonly app: App,
  ) {
    super({ status: 'loading', groups: group([], []) })
  }

  async load(): Promise<void> {
    const [words, statuses] = await Promise.all([
      this.app.books.getWords(this.book),
      this.app.statuses.getAllLearningStatuses(),
    ])
    if (!words || !statuses) return this.update({ status: 'failed' })
    // The rest of thousands of records needn't stay in memory.
    const byWord = new Map(statuses.map(({ word, learningStatus }) => [word, { learningStatus }]))
    const inOrder = (words: Words) =>
      words
        .map((word) => ({ ...word, status: byWord.get(word.word) }))
        .sort((one, other) => (one.word < other.word ? -1 : one.word > other.word ? 1 : 0))
    const ofDay = this.wordsOfDay.map((word) => ({ id: word, word, addTime: '' }))
    this.update({ status: 'ready', groups: group(inOrder(words), inOrder(ofDay)) })
  }

  /** Has a word learned anew. It changes its group at once, and goes back when that can't be kept: then the answer is false. */
  async relearn({ word, status }: GlossaryWord): Promise<boolean> {
    this.#setStatus(word, { learningStatus: 'unseen' })
    const isReset = await this.app.learning.resetWordLearningFromList(word)
    if (!isReset) this.#setStatus(word, status)
    return isReset
  }

  #setStatus(word: string, status: GlossaryWord['status']) {
    const change = (words: Words) => words.map((item) => (item.word === word ? { ...item, status } : item))
    const { all, day } = this.state.groups
    this.update({ groups: group(change(all), change(day)) })
  }
}
