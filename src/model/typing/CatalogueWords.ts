import { string } from 'valibot'
import { parseJson } from '#/base/json'
import { logError } from '#/base/log'
import type { Services } from '#/base/Services'
import { list, read, record } from '#/base/schema'
import { Databases } from '#/data/databases/Databases'
import type { GlossaryBookWordTable } from '#/data/databases/user/GlossaryBookWordTable'
import { FileDownloadManager } from '#/data/downloads/FileDownloadManager'
import { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import { RepositoryService } from '#/data/synced/RepositoryService'
import { generateFilePath } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import type { Remote } from '#/platform/remote'

const wordFileSchema = record({ result: list(string()) })

/** The words of the catalogue's books. They are fetched when they are first needed, and stay on the phone. */
export class CatalogueWords {
  static make = ({ get }: Services) =>
    new CatalogueWords(
      get(Databases).tables.userDB.glossaryBookWordTable,
      get(RepositoryService),
      get(FileDownloadManager),
      get(Files),
    )

  constructor(
    private readonly table: Pick<Remote<GlossaryBookWordTable>, 'getWords' | 'insertWords'>,
    private readonly repository: Pick<RepositoryService, 'get'>,
    private readonly downloads: Pick<FileDownloadManager, 'getFilePath'>,
    private readonly files: Pick<Files, 'read'>,
  ) {}

  /** In the order of the book. Nothing when they can't be had now. */
  async getWords(bookId: string): Promise<readonly string[] | undefined> {
    const known = await this.table.getWords(bookId)
    if (known.length > 0) return known.map(({ word }) => word)
    const words = await this.#fetch(bookId)
    if (words) await this.table.insertWords(bookId, words)
    return words
  }

  async #fetch(bookId: string): Promise<readonly string[] | undefined> {
    const books = await this.repository.get(
      GlossaryBook,
      { where: { id: bookId } },
      { policy: 'awaitRemoteWhenNoneExist' },
    )
    const address = books.ok && books.value[0]?.filePath
    const file = address && (await this.downloads.getFilePath(address, generateFilePath(`${bookId}_words`)))
    if (!file) return undefined
    const text = await (await this.files.read(file.path)).text()
    const content = read(wordFileSchema, parseJson(text))
    if (!content.ok) logError(`The words of book ${bookId} are unreadable: ${content.error}`)
    return content.ok ? content.value.result : undefined
  }
}
