import { randomUUID } from 'node:crypto'
import type { StudyReport } from '#/model/studytime/StudyReport'
import type { Hosted } from './Hosted'

type Row = Record<string, unknown>

/** What a learner has already done when a test begins. */
export interface Seed {
  /** Own word books with their words, the oldest first. The default one is called "My Vocabulary". */
  books?: Record<string, readonly string[]>
  /** The status of words, by word: its name or more columns of `user_word_learning_status`. */
  statuses?: Record<string, string | Row>
  /** Study time, such as `yearOfStudy('2026-12-31')`. */
  study?: readonly StudyReport[]
  /** Rows of any table, such as learning logs and finished sessions. Whose they are is added. */
  rows?: Record<string, readonly Row[]>
}

/** The learner of a test, as the hosted backend knows one. */
export class TestLearner {
  constructor(
    private readonly hosted: Hosted,
    readonly userId: string,
  ) {}

  /** The learner's rows of a table, as they are stored; or those of somebody else. */
  rows(table: string, userId = this.userId): Promise<Row[]> {
    return this.hosted.rowsOf(userId, table)
  }

  async add({ books = {}, statuses = {}, rows = {} }: Seed) {
    const ownBooks = Object.entries(books).map(([name, words]) => ({ id: randomUUID(), name, words }))
    const seeds: Record<string, readonly Row[]> = {
      user_glossary_books: ownBooks.map(({ id, name }) => ({
        id,
        name,
        glossary_book_id: randomUUID(),
        type: 'user',
        is_default: name === 'My Vocabulary',
      })),
      user_glossary_book_words: ownBooks.flatMap(({ id, words }) =>
        words.map((word, at) => ({
          word,
          user_glossary_book_id: id,
          created_at: new Date(Date.now() - (words.length - at) * 1000),
        })),
      ),
      user_word_learning_status: Object.entries(statuses).map(([word, status]) => ({
        word,
        ...(typeof status === 'string' ? { learning_status: status } : status),
      })),
    }
    for (const [table, added] of [...Object.entries(seeds), ...Object.entries(rows)])
      if (added.length > 0)
        await this.hosted.ask(
          `/rest/v1/${table}`,
          added.map((row) => ({ ...row, user_id: this.userId })),
        )
  }
}
