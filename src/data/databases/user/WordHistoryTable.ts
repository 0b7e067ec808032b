import type { SearchRow } from '#/data/databases/dictionary/WordTable'
import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { Table } from '#/data/databases/engine/Table'

export const wordHistory = new Table('word_history', {
  id: 'INTEGER PRIMARY KEY',
  dictId: 'TEXT',
  name: 'TEXT UNIQUE',
  description: 'TEXT',
})

/** The words that the learner has looked up. */
export class WordHistoryTable {
  constructor(private readonly file: DatabaseUser) {}

  /** Puts the word in front, also when it is there already. */
  addWord(word: SearchRow): Promise<void> {
    return this.file.use((database) => database.replace(wordHistory, word))
  }

  /** The latest first. */
  getWords(): Promise<SearchRow[]> {
    return this.file.use((database) =>
      database.rows<SearchRow>('SELECT dictId, name, description FROM word_history ORDER BY id DESC'),
    )
  }

  clearWords(): Promise<void> {
    return this.file.use((database) => database.run('DELETE FROM word_history'))
  }
}
