import type { SearchRow } from '#/data/databases/dictionary/WordTable'
import { LearnersTable, OwnTable } from './OwnTable'

export const wordHistory = new OwnTable(
  'word_history',
  { id: 'INTEGER PRIMARY KEY', dictId: 'TEXT', name: 'TEXT', description: 'TEXT' },
  'name',
)

/** The words that the learner has looked up. */
export class WordHistoryTable extends LearnersTable<typeof wordHistory> {
  protected readonly table = wordHistory

  /** Puts the word in front, also when it is there already. */
  addWord(word: SearchRow): Promise<void> {
    return this.use((rows) => rows.replace(word))
  }

  /** The latest first. */
  getWords(): Promise<SearchRow[]> {
    return this.use((rows) =>
      rows
        .select('ORDER BY id DESC')
        .map(({ dictId, name, description }) => ({ dictId, name, description }) as SearchRow),
    )
  }

  clearWords(): Promise<void> {
    return this.use((rows) => rows.delete())
  }
}
