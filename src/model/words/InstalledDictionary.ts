import type { Services } from '#/base/Services'
import { Databases } from '#/data/databases/Databases'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import type { Remote } from '#/platform/remote'

/** A file of the dictionary: how new it is, and how much it holds. */
export interface InstalledFile {
  readonly version: number
  readonly count: number
}

/** Tells developers which files of the dictionary are on the phone. */
export class InstalledDictionary {
  static make = ({ get }: Services) => new InstalledDictionary(get(Databases).tables)

  constructor(
    private readonly tables: Pick<Remote<LocalDatabases>, 'dictSearchDB' | 'dictWordDB' | 'dictLanguageDB'>,
  ) {}

  async getSearchFile(): Promise<InstalledFile> {
    const { dictSearchDB } = this.tables
    const count = await dictSearchDB.wordTable.getTotalCount() // first: it waits until the file is installed
    return { count, version: await dictSearchDB.getVersion() }
  }

  async getWordFile(): Promise<InstalledFile> {
    const { dictWordDB } = this.tables
    const count = await dictWordDB.dictTable.getTotalCount()
    return { count, version: await dictWordDB.getVersion() }
  }

  /** @param code of a language; the English definitions are in the search file. */
  async getLanguageFile(code: string): Promise<InstalledFile> {
    if (code === 'en') return this.getSearchFile()
    const { dictLanguageDB } = this.tables
    const count = await dictLanguageDB.translationTable.getTotalCount(code)
    return { count, version: await dictLanguageDB.getVersion(code) }
  }

  getLanguageVersion(code: string): Promise<number> {
    return this.tables.dictLanguageDB.getVersion(code)
  }
}
