import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import type { RowOf } from '#/data/databases/engine/Table'
import { words } from './tables'

export type WordsRow = RowOf<typeof words>

/** The full entries of the headwords. */
export class DictTable {
  constructor(private readonly file: DatabaseUser) {}

  insertData(data: object): Promise<void> {
    return this.file.use((database) => database.replace(words, data))
  }

  /** Capitals don't matter, but what is written the same way comes first. */
  async getDictionaryInfo(word: string): Promise<WordsRow | undefined> {
    const [row] = await this.file.use((database) =>
      database.select(words, 'WHERE word = ?1 COLLATE NOCASE ORDER BY word = ?1 DESC LIMIT 1', word),
    )
    return row
  }

  /** Entries that no file from the server holds, so that they have to be carried over into a new one. */
  getExtraDictionaryEntryList(): Promise<WordsRow[]> {
    return this.file.use((database) => database.select(words, 'WHERE status = ?', 'extra'))
  }

  getTotalCount(): Promise<number> {
    return this.file.use((database) => database.count(words))
  }
}
