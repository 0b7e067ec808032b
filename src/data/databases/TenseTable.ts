import type { DatabaseUser } from './DatabaseHolder'

export interface TenseRow {
  readonly id: number
  readonly word: string
  readonly tenseWord: string
  readonly tenseType: string
}

/** The inflected forms of the headwords. A word has one row for each form. */
export class TenseTable {
  static readonly createTable = `
    CREATE TABLE IF NOT EXISTS tense (id INTEGER PRIMARY KEY, word TEXT, tenseWord TEXT, tenseType TEXT);
    CREATE INDEX IF NOT EXISTS tense_word ON tense(word);
    CREATE INDEX IF NOT EXISTS tense_form ON tense(tenseWord);`

  constructor(private readonly file: DatabaseUser) {}

  searchTenseWords(word: string): Promise<TenseRow[]> {
    return this.file.use((database) =>
      database.rows<TenseRow>('SELECT * FROM tense WHERE word = ? ORDER BY id LIMIT 10', word),
    )
  }

  /** Of several base words the first one in the file is the most likely: "left" leads to "leave". */
  searchWordByTenseWord(tenseWord: string): Promise<TenseRow | undefined> {
    return this.file.use((database) =>
      database.row<TenseRow>('SELECT * FROM tense WHERE tenseWord = ? ORDER BY id LIMIT 1', tenseWord),
    )
  }
}
