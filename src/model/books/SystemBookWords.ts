import { unknown } from 'valibot'
import { parseJson } from '#/base/json'
import { logDebug } from '#/base/log'
import type { Services } from '#/base/Services'
import { list, read, record } from '#/base/schema'
import { Databases } from '#/data/databases/Databases'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { FileDownloadManager } from '#/data/downloads/FileDownloadManager'
import type { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { generateFilePath } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import type { Remote } from '#/platform/remote'

type Table = Pick<
  Remote<LocalDatabases>['userDB']['glossaryBookWordTable'],
  'getWords' | 'getWord' | 'findWords' | 'getCount' | 'replaceWords'
>

const fileSchema = record({ result: list(unknown()) })

/** The words in a file: JSON, which may lie in a JSON text once more. */
function readWords(text: string): string[] {
  const json = parseJson(text)
  const file = read(fileSchema, typeof json === 'string' ? parseJson(json) : json)
  return file.ok ? file.value.result.map((word) => String(word).trim()).filter(Boolean) : []
}

/** The words of the published books, which come as files and are kept in a table. */
export class SystemBookWords {
  static make = ({ get }: Services) =>
    new SystemBookWords(get(Databases).tables.userDB.glossaryBookWordTable, get(FileDownloadManager), get(Files))

  constructor(
    private readonly table: Table,
    private readonly downloads: Pick<FileDownloadManager, 'getFilePath'>,
    private readonly files: Pick<Files, 'read'>,
  ) {}

  /** Fetches the words when they are missing or there is a newer list. True when there are other words than before. */
  async fetchSystemGlossaryBookWordsIfNeeded({ id, filePath, wordCount }: GlossaryBook): Promise<boolean> {
    if (!filePath) return false
    try {
      const cached = await this.table.getCount(id)
      const isStale = cached === 0 || (wordCount > 0 && cached !== wordCount)
      const file = await this.downloads.getFilePath(filePath, generateFilePath(`${id}_words`))
      if (!file || !(isStale || file.isUpdated)) return false
      const words = readWords(await (await this.files.read(file.path)).text())
      const known = (await this.table.getWords(id)).map(({ word }) => word)
      if (words.length === 0 || String(words) === String(known)) return false // the old ones stay
      await this.table.replaceWords(id, words)
      return true
    } catch (exception) {
      logDebug(`Error fetching words from URL: ${exception}`)
      return false
    }
  }

  /** In the order of the book. */
  async getWordsFromSystemGlossaryBook(glossaryBookId: string): Promise<GlossaryWord[]> {
    const rows = await this.table.getWords(glossaryBookId)
    return rows.map(({ id, word, addTime }) => ({ id: String(id), word, addTime }))
  }

  /** Whether its words have ever come to this device. */
  async isHere(glossaryBookId: string): Promise<boolean> {
    return (await this.table.getCount(glossaryBookId)) > 0
  }

  /** Those of these words that one of the books holds, just as they are written. */
  findWords(glossaryBookIds: readonly string[], words: readonly string[]): Promise<string[]> {
    return this.table.findWords(glossaryBookIds, words)
  }

  async hasWord(glossaryBookId: string, word: string): Promise<boolean> {
    return (await this.table.getWord(glossaryBookId, word)) !== undefined
  }
}
