import { log, logError } from '#/base/log'
import { classifyInitFailure, estimateStorage } from '#/data/databases/engine/classifyInitFailure'
import type { Database } from '#/data/databases/engine/Database'
import type { DatabaseFiles, FileKey } from '#/data/databases/engine/DatabaseFiles'
import { DatabaseHolder } from '#/data/databases/engine/DatabaseHolder'
import type { Surroundings } from '#/data/databases/engine/Surroundings'
import type { Table } from '#/data/databases/engine/Table'
import { FileError } from '#/platform/FileError'
import { unzip } from '#/platform/unzip'
import { versionKeys } from './fileNames'

interface Description extends FileKey {
  readonly tag: string
  /** The version of the file that comes with the app; nothing when there is never any. */
  readonly assetVersion: number | undefined
  /** Every file of this kind has the first one. */
  readonly tables: readonly [Table, ...Table[]]
}

/**
 * A file of the offline dictionary: at first the one that comes with the app, later a newer one from the server. Its
 * preferences name the version that is really there: none is written before its file is in place.
 */
export class DictionaryFile extends DatabaseHolder {
  protected readonly tag: string
  readonly #versionKey: string
  readonly #fullKey: string

  constructor(
    files: DatabaseFiles,
    private readonly description: Description,
    surroundings: Surroundings,
  ) {
    super(files, description, surroundings)
    this.tag = description.tag
    this.#versionKey = versionKeys + description.name
    this.#fullKey = `${this.#versionKey}_isFull`
  }

  /** 0 when nothing is installed. */
  async getVersion(): Promise<number> {
    return Number(await this.surroundings.preferences.get(this.#versionKey)) || 0
  }

  async isUpgrade(remoteVersion: number): Promise<boolean> {
    return remoteVersion > (await this.getVersion())
  }

  /** Whether the full edition is installed. */
  async getIsFull(): Promise<boolean> {
    return (await this.surroundings.preferences.get(this.#fullKey)) === 'true'
  }

  /** Installs a downloaded file, a database or an archive with one. When that fails, the old one stays in use. */
  async upgradeDB(version: number, sourcePath: string, isFull?: boolean) {
    log(`UpgradeDB version:${version}, isFull:${isFull}, sourcePath:${sourcePath}`, { tag: this.tag })
    try {
      const source = new Uint8Array(await (await this.surroundings.files.read(sourcePath)).arrayBuffer())
      await this.#install(sourcePath.endsWith('.db') ? source : onlyFile(source), (database) => {
        const { quick_check: result } = database.row('PRAGMA quick_check') ?? {}
        if (result !== 'ok') throw new Error(`database disk image is malformed: ${result}`)
      })
    } catch (error) {
      logError(`upgradeDB version:${version}, err:${error}`, { tag: this.tag })
      const message = `Database validation failed for downloaded ${this.fileName}: ${error}`
      const isPhoneFull = classifyInitFailure(error, await estimateStorage()) === 'space'
      throw isPhoneFull ? new FileError('full', message) : new Error(message, { cause: error })
    }
    await this.surroundings.preferences.set(this.#versionKey, String(version))
    if (isFull) await this.surroundings.preferences.set(this.#fullKey, 'true')
    await this.closeDB()
    await this.initDB()
  }

  override async clearDB() {
    await this.#forget()
    await super.clearDB()
  }

  protected async prepare() {
    if (!this.files.isInstalled(this.fileName)) {
      const isCopied = await this.#copyDbFromAssets()
      await this.surroundings.preferences.set(this.#versionKey, String(isCopied ? this.description.assetVersion : 0))
    }
    for (const table of this.description.tables) {
      await this.files.use(this.key, (database) => database.complete(table))
      await nextTurn() // a new file gets its indexes here, which takes long: those who ask for other files come first
    }
  }

  protected async discard() {
    await this.#forget()
    await this.files.delete(this.fileName)
  }

  async #forget() {
    await this.surroundings.preferences.remove(this.#versionKey)
    await this.surroundings.preferences.remove(this.#fullKey)
  }

  /**
   * False when no such file comes with the app, as for most languages: they begin empty. One that can't be loaded or
   * installed is a failure, since a dictionary without words would look like one that knows none.
   */
  async #copyDbFromAssets(): Promise<boolean> {
    if (this.description.assetVersion === undefined) return false
    const starter = await this.surroundings.loadStarter(this.fileName)
    if (starter) await this.#install(new Uint8Array(await starter.arrayBuffer()))
    return starter !== undefined
  }

  #install(bytes: Uint8Array, check?: (database: Database) => void) {
    return this.files.install(this.key, bytes, (database) => {
      check?.(database)
      database.select(this.description.tables[0], 'LIMIT 1') // any other database would pass as one without words
    })
  }
}

const nextTurn = () => new Promise((resolve) => setTimeout(resolve))

function onlyFile(archive: Uint8Array): Uint8Array {
  let last = new Uint8Array()
  for (const { data } of unzip(archive)) last = data
  return last
}
