import type { Row } from '#/data/databases/engine/Database'
import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'

const columns = [
  'dictId',
  'word',
  'syllable',
  'phonetic',
  'tags',
  'relatedWords',
  'associates',
  'phrases',
  'exampleSentences',
  'nativeExampleSentences',
  'updateTime',
  'status',
]

/** The full entries of the headwords; lists are JSON texts. */
export class DictTable {
  static readonly createTable = `
    CREATE TABLE IF NOT EXISTS words (id INTEGER PRIMARY KEY, dictId TEXT UNIQUE, word TEXT UNIQUE, syllable TEXT, phonetic TEXT, tags TEXT, relatedWords TEXT, associates TEXT, phrases TEXT, exampleSentences TEXT, nativeExampleSentences TEXT, updateTime INTEGER, status TEXT);
    CREATE INDEX IF NOT EXISTS words_nocase ON words(word COLLATE NOCASE);`

  constructor(private readonly file: DatabaseUser) {}

  insertData(data: object): Promise<void> {
    return this.file.use((database) => database.replace('words', columns, data))
  }

  /** Capitals don't matter, but what is written the same way comes first. */
  getDictionaryInfo(word: string): Promise<Row | undefined> {
    return this.file.use((database) =>
      database.row('SELECT * FROM words WHERE word = ?1 COLLATE NOCASE ORDER BY word = ?1 DESC LIMIT 1', word),
    )
  }

  /** Entries that no file from the server holds, so that they have to be carried over into a new one. */
  getExtraDictionaryEntryList(): Promise<Row[]> {
    return this.file.use((database) => database.rows('SELECT * FROM words WHERE status = ?', 'extra'))
  }

  getTotalCount(): Promise<number> {
    return this.file.use((database) => database.count('words'))
  }
}
