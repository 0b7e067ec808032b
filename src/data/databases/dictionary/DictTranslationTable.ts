import type { Database, Row } from '#/data/databases/engine/Database'
import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'

const columns = [
  'dictId',
  'description',
  'associates',
  'phrases',
  'exampleSentences',
  'nativeExampleSentences',
  'updateTime',
]

/**
 * The entries in the learner's own language. Each question names its language, so that one asked just before the learner
 * changes it can neither read nor write the wrong file.
 */
export class DictTranslationTable {
  constructor(private readonly fileOf: (language: string) => DatabaseUser) {}

  static complete(database: Database) {
    database.execute(
      'CREATE TABLE IF NOT EXISTS translation (id INTEGER PRIMARY KEY, dictId TEXT UNIQUE, description TEXT, associates TEXT, phrases TEXT, exampleSentences TEXT, nativeExampleSentences TEXT, updateTime INTEGER)',
    )
    // Older files lack it.
    if (!database.rows('PRAGMA table_info(translation)').some(({ name }) => name === 'updateTime'))
      database.execute('ALTER TABLE translation ADD COLUMN updateTime INTEGER')
  }

  getTranslation(dictId: string, language: string): Promise<Row | undefined> {
    return this.fileOf(language).use((database) =>
      database.row('SELECT * FROM translation WHERE dictId = ? LIMIT 1', dictId),
    )
  }

  /** The definitions of those words that have one here. */
  async getDescriptions(dictIds: readonly string[], language: string): Promise<Map<string, string | null>> {
    const rows = await this.fileOf(language).use((database) =>
      database.rows<{ dictId: string; description: string | null }>(
        'SELECT dictId, description FROM translation WHERE dictId IN (SELECT value FROM json_each(?))',
        JSON.stringify(dictIds),
      ),
    )
    return new Map(rows.map(({ dictId, description }) => [dictId, description]))
  }

  /** At most 50 entries whose definition holds the text, in which "%" and "_" mean themselves. */
  searchWordsByDescription(text: string, language: string): Promise<Row[]> {
    return this.fileOf(language).use((database) =>
      database.rows(
        "SELECT * FROM translation WHERE description LIKE ? ESCAPE '\\' LIMIT 50",
        `%${text.replaceAll(/[\\%_]/g, '\\$&')}%`,
      ),
    )
  }

  insertData(data: object, language: string): Promise<void> {
    return this.fileOf(language).use((database) => database.replace('translation', columns, data))
  }

  getTotalCount(language: string): Promise<number> {
    return this.fileOf(language).use((database) => database.count('translation'))
  }
}
