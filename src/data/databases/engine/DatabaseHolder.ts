import { log, logError } from '#/base/log'
import { classifyInitFailure, estimateStorage } from './classifyInitFailure'
import type { Database } from './Database'
import type { DatabaseFiles, FileKey } from './DatabaseFiles'
import { isDatabaseCorrupted } from './isDatabaseCorrupted'
import type { Surroundings } from './Surroundings'

/** What a table needs of its file. */
export interface DatabaseUser {
  use<Answer>(work: (database: Database) => Answer): Promise<Answer>
}

/** One database file: opened at its first use, again after it was closed, and replaced when it turns out to be damaged. */
export abstract class DatabaseHolder implements DatabaseUser {
  protected abstract readonly tag: string
  #ready: Promise<void> | undefined

  constructor(
    protected readonly files: DatabaseFiles,
    protected readonly key: FileKey,
    protected readonly surroundings: Surroundings,
  ) {}

  get fileName() {
    return this.key.name
  }

  initDB(): Promise<void> {
    return this.#ready ?? this.#begin(() => this.#open())
  }

  async closeDB() {
    this.#ready = undefined
    this.files.close(this.fileName)
  }

  /** Deletes the file. Its next use starts afresh. */
  async clearDB() {
    await this.files.delete(this.fileName)
    this.#ready = undefined
  }

  /** Damage that only shows here is repaired, and the work is done again. */
  async use<Answer>(work: (database: Database) => Answer): Promise<Answer> {
    const ready = this.initDB()
    await ready
    try {
      return await this.files.use(this.key, work)
    } catch (error) {
      if (!isDatabaseCorrupted(error)) throw error
      // Of several questions that met the damage, the first one has it repaired.
      await (this.#ready === ready ? this.#begin(() => this.#recoverCorruptedDatabase(error)) : this.initDB())
      return this.files.use(this.key, work)
    }
  }

  /** Puts the file in place, with all its tables. */
  protected abstract prepare(): Promise<void>
  /** Takes the damaged file away. */
  protected abstract discard(): Promise<void>

  #begin(work: () => Promise<void>): Promise<void> {
    const ready = work()
    this.#ready = ready
    ready.catch(() => {
      if (this.#ready === ready) this.#ready = undefined // the next use tries again
    })
    return ready
  }

  async #open() {
    try {
      await this.prepare()
    } catch (error) {
      if (isDatabaseCorrupted(error)) return this.#recoverCorruptedDatabase(error)
      await this.#report(error, 'db_open_failed')
      throw error
    }
  }

  async #recoverCorruptedDatabase(damage: unknown) {
    const { tag } = this
    logError(`检测到数据库损坏，尝试自动恢复: ${damage}`, { tag })
    await this.#report(damage, 'db_corruption_recovery')
    try {
      await this.discard()
      log('已删除损坏的数据库文件', { tag })
      await this.prepare()
      log('数据库恢复成功', { tag })
    } catch (error) {
      logError(`数据库恢复失败: ${error}`, { tag })
      throw error
    }
  }

  async #report(error: unknown, category: string) {
    const storage = await estimateStorage()
    const failureKind = classifyInitFailure(error, storage)
    logError(`initDB err: ${error} | dbName=${this.fileName} | failureKind=${failureKind}`, { tag: this.tag })
    await this.surroundings.reportError(error, {
      tags: { category, failure_kind: failureKind },
      diagnostics: { dbName: this.fileName, error: String(error), storage },
    })
  }
}
