import type { DatabaseUser } from '#/data/databases/engine/DatabaseHolder'
import type { RowOf } from '#/data/databases/engine/Table'
import { translation } from './tables'

export type TranslationRow = RowOf<typeof translation>

/**
 * The entries in the learner's own language. Each question names its language, so that one asked just before the learner
 * changes it can neither read nor write the wrong file.
 */
export class DictTranslationTable {
  constructor(private readonly fileOf: (language: string) => DatabaseUser) {}

  async getTranslation(dictId: string, language: string): Promise<TranslationRow | undefined> {
    const [row] = await this.fileOf(language).use((database) =>
      database.select(translation, 'WHERE dictId = ? LIMIT 1', dictId),
    )
    return row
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
  searchWordsByDescription(text: string, language: string): Promise<TranslationRow[]> {
    return this.fileOf(language).use((database) =>
      database.select(
        translation,
        "WHERE description LIKE ? ESCAPE '\\' LIMIT 50",
        `%${text.replaceAll(/[\\%_]/g, '\\$&')}%`,
      ),
    )
  }

  insertData(data: object, language: string): Promise<void> {
    return this.fileOf(language).use((database) => database.replace(translation, data))
  }

  getTotalCount(language: string): Promise<number> {
    return this.fileOf(language).use((database) => database.count(translation))
  }
}
