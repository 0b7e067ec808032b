import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import { tense } from './tables'

export interface TenseRow {
  readonly id: number
  readonly word: string
  readonly tenseWord: string
  readonly tenseType: string
}

/** The inflected forms of the headwords. A word has one row for each form. */
export class TenseTable {
  constructor(private readonly file: DatabaseUser) {}

  insertData(data: Omit<TenseRow, 'id'>): Promise<void> {
    return this.file.use((database) => database.replace(tense, data))
  }

  searchTenseWords(word: string): Promise<TenseRow[]> {
    return this.file.use((database) =>
      database.rows<TenseRow>('SELECT * FROM tense WHERE word = ? ORDER BY id LIMIT 10', word),
    )
  }

  /**
   * Of several base words the first one in the file is the most likely: "left" leads to "leave". A sentence may begin with
   * the form.
   */
  searchWordByTenseWord(tenseWord: string): Promise<TenseRow | undefined> {
    return this.file.use((database) =>
      database.row<TenseRow>(
        'SELECT * FROM tense WHERE tenseWord IN (?1, lower(?1)) ORDER BY tenseWord = ?1 DESC, id LIMIT 1',
        tenseWord,
      ),
    )
  }
}
