import type { SearchRow } from '#/data/databases/dictionary/WordTable'
import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'

const columns = ['dictId', 'name', 'description']

/** The words that the learner has looked up. */
export class WordHistoryTable {
  static readonly createTable = `
    CREATE TABLE IF NOT EXISTS word_history (id INTEGER PRIMARY KEY, dictId TEXT, name TEXT UNIQUE, description TEXT);`

  constructor(private readonly file: DatabaseUser) {}

  /** Puts the word in front, also when it is there already. */
  addWord(word: SearchRow): Promise<void> {
    return this.file.use((database) => database.replace('word_history', columns, word))
  }

  /** The latest first. */
  getWords(): Promise<SearchRow[]> {
    return this.file.use((database) => database.rows<SearchRow>(`SELECT ${columns} FROM word_history ORDER BY id DESC`))
  }

  clearWords(): Promise<void> {
    return this.file.use((database) => database.run('DELETE FROM word_history'))
  }
}
