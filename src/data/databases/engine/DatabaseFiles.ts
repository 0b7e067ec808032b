import type { SAHPoolUtil, Sqlite3Static } from '@evolu/sqlite-wasm'
import { bytesToHex } from '@noble/hashes/utils.js'
import { logHandle } from '#/base/log'
import { inTurn } from '#/base/timing/inTurn'
import { type AccessHandle, accessHandle } from '#/platform/privateFiles'
import { Database } from './Database'
import { isDatabaseCorrupted } from './isDatabaseCorrupted'
import { openPool } from './openPool'
import { RawFiles } from './RawFiles'
import { loadSqlite } from './sqlite'

/** A database file by the name under which the app knows it. */
export interface FileKey {
  readonly name: string
  /** Encrypted files are in the format of SQLCipher 4. */
  readonly password?: string
}

/** Every database begins so, unless it is encrypted. */
const isPlain = (bytes: Uint8Array) => new TextDecoder().decode(bytes.subarray(0, 15)) === 'SQLite format 3'

/** As SQLCipher 4 writes its files. */
const cipher = "PRAGMA cipher='sqlcipher'; PRAGMA legacy=4;"

/**
 * The browser's files are made ahead, since databases can't wait for one. Each database needs a second one, for the journal
 * that it keeps while it is open. There may also be fewer than at first were to be made, when that start was broken off.
 */
async function makeRoom(pool: SAHPoolUtil) {
  const databases = pool.getFileNames().filter((path) => !path.endsWith('-journal'))
  await pool.reserveMinimumCapacity(2 * databases.length + 4)
}

/**
 * All databases of the app: in a worker they lie in the browser's private file system and outlive the page, in Node in
 * memory. There is one connection to a file, since two would silently lose each other's changes.
 */
export class DatabaseFiles {
  readonly #open = new Map<string, Database>()
  readonly #keys = new Map<string, string>()
  readonly #raw: RawFiles
  /** One for all files that are encrypted here, since each needs a key derived, which takes long. */
  readonly #salt = crypto.getRandomValues(new Uint8Array(16))
  /** Which file is behind a name. Installing a new version is a change of one row here. */
  readonly #register: Database
  /** Opening takes several steps, and so does installing. */
  readonly #inTurn = inTurn()

  private constructor(
    private readonly sqlite: Sqlite3Static,
    folder: string,
    private readonly fileSystem: string,
    private readonly pool?: SAHPoolUtil,
    private readonly guard?: AccessHandle,
  ) {
    this.#raw = new RawFiles(sqlite, fileSystem)
    const register = `/${folder}.db`
    if (pool) this.#raw.healJournals(register)
    this.#register = this.#openRegister(register)
    if (!pool) return
    const known = new Set([register, ...this.#getPaths()])
    const others = pool.getFileNames().filter((path) => !known.has(path.replace(/-journal$/, '')))
    // What an interrupted installation left. But when the register knows nothing at all, it was lost, and not they.
    if (known.size > 1) for (const path of others) this.#raw.delete(path)
    else this.#register.transaction(() => this.#adopt(others.filter((path) => !path.endsWith('-journal'))))
  }

  /** Fails when another tab has the files open. */
  static async start(folder = 'databases'): Promise<DatabaseFiles> {
    const sqlite = await loadSqlite()
    if (!('FileSystemFileHandle' in globalThis)) return new DatabaseFiles(sqlite, folder, 'unix-none')
    // Whoever has no lock doesn't get as far as opening the pool: two at once would each get a part of the files.
    let directory = await navigator.storage.getDirectory()
    for (const name of [folder, '.opaque', 'guard'])
      directory = await directory.getDirectoryHandle(name, { create: true })
    const lock = await directory.getFileHandle('lock', { create: true })
    const guard = await accessHandle(lock)
    try {
      const pool = await openPool(sqlite, folder)
      await makeRoom(pool)
      return new DatabaseFiles(sqlite, folder, pool.vfsName, pool, guard)
    } catch (error) {
      guard.close()
      throw error
    }
  }

  /** Frees the files for another tab. */
  stop() {
    for (const name of [...this.#open.keys()]) this.close(name)
    this.#register.close()
    this.pool?.pauseVfs()
    this.guard?.close()
  }

  /** False as well for a file that was only made because there was none to install. */
  isInstalled(name: string): boolean {
    return this.#find(name)?.isInstalled === 1
  }

  /**
   * Works on a file, which is made when there is none. The work is done in one go, so nothing can close, replace or
   * change the file in the middle of it.
   */
  async use<Answer>(key: FileKey, work: (database: Database) => Answer): Promise<Answer> {
    const open = this.#open.get(key.name)
    return open ? work(open) : this.#inTurn(async () => work(await this.#openFile(key)))
  }

  close(name: string) {
    this.#open.get(name)?.close()
    this.#open.delete(name)
  }

  /**
   * Writes a new version beside the old one, lets it be checked and then swaps them. After any failure, and also when the
   * app ends meanwhile, the old one is still there.
   */
  install(key: FileKey, bytes: Uint8Array, check: (database: Database) => void): Promise<void> {
    return this.#inTurn(async () => {
      const path = await this.#newPath(key.name)
      try {
        this.#raw.write(path, bytes)
        if (key.password !== undefined && isPlain(bytes)) await this.#encrypt(path, key.password)
        const database = await this.#connectTo(path, key.password)
        try {
          check(database)
        } finally {
          database.close()
        }
      } catch (error) {
        this.#raw.delete(path)
        throw error
      }
      const old = this.#find(key.name)
      this.close(key.name)
      this.#register.run('REPLACE INTO file VALUES (?, ?, 1)', key.name, path)
      if (old) this.#raw.delete(old.path)
    })
  }

  delete(name: string): Promise<void> {
    return this.#inTurn(async () => {
      const file = this.#find(name)
      this.close(name)
      this.#register.run('DELETE FROM file WHERE name = ?', name)
      if (file) this.#raw.delete(file.path)
    })
  }

  /** Every file, under whatever name it is kept. */
  async deleteAll() {
    for (const { name } of this.#register.rows<{ name: string }>('SELECT name FROM file')) await this.delete(name)
  }

  /** Keeps a file under another name and leaves its own name free. */
  rename(from: string, to: string): Promise<void> {
    return this.#inTurn(async () => {
      this.close(from)
      this.#register.run('UPDATE file SET name = ? WHERE name = ?', to, from)
    })
  }

  /** The file's bytes, encrypted as they are. */
  export(name: string): Promise<Uint8Array<ArrayBuffer>> {
    return this.#inTurn(async () => {
      const file = this.#find(name)
      if (!file) throw new Error(`There is no database ${name}`)
      this.close(name)
      return this.#raw.read(file.path)
    })
  }

  /** A damaged register costs only itself: the files are known by their paths. */
  #openRegister(path: string): Database {
    const open = () => {
      const register = this.#connect(path)
      try {
        register.execute(
          'CREATE TABLE IF NOT EXISTS file(name TEXT PRIMARY KEY, path TEXT NOT NULL, isInstalled INTEGER NOT NULL)',
        )
        register.rows('SELECT * FROM file')
        return register
      } catch (error) {
        register.close()
        throw error
      }
    }
    try {
      return open()
    } catch (error) {
      if (!isDatabaseCorrupted(error)) throw error
      logHandle(error, 'The register of the databases is damaged')
      this.#raw.delete(path)
      return open()
    }
  }

  /** Nobody knows which of them were whole, so the words that come with the app are installed again. */
  #adopt(paths: readonly string[]) {
    for (const path of paths) {
      const name = path.slice(1, path.lastIndexOf('~'))
      // Of two versions, the second one is kept under its path.
      this.#register.run('INSERT INTO file VALUES (?, ?, 0)', this.#find(name) ? path : name, path)
    }
  }

  #getPaths(): string[] {
    return this.#register.rows<{ path: string }>('SELECT path FROM file').map(({ path }) => path)
  }

  #find(name: string) {
    return this.#register.row<{ path: string; isInstalled: number }>('SELECT * FROM file WHERE name = ?', name)
  }

  async #openFile({ name, password }: FileKey): Promise<Database> {
    const open = this.#open.get(name)
    if (open) return open
    const known = this.#find(name)?.path
    const path = known ?? (await this.#newPath(name))
    const database = await this.#connectTo(path, password)
    if (!known) this.#register.run('INSERT INTO file VALUES (?, ?, 0)', name, path)
    this.#open.set(name, database)
    return database
  }

  async #newPath(name: string): Promise<string> {
    if (this.pool) await makeRoom(this.pool)
    return `/${name}~${crypto.randomUUID()}`
  }

  async #connectTo(path: string, password?: string): Promise<Database> {
    if (password === undefined) return this.#connect(path)
    const salt = this.#raw.read(path, 16) // the first bytes of an encrypted file; a new one has none yet
    return this.#connect(path, salt.length === 16 ? `raw:${await this.#deriveKey(password, salt)}` : password)
  }

  async #encrypt(path: string, password: string) {
    const key = await this.#deriveKey(password, this.#salt)
    const connection = this.#openConnection(path)
    try {
      // It takes pages of 4096 bytes only, and refuses once something was read. A journal would take several times as long,
      // in which nobody else is answered: a file that fails here is thrown away.
      connection.exec(`PRAGMA journal_mode=OFF; ${cipher} PRAGMA rekey='raw:${key}${bytesToHex(this.#salt)}'`)
    } finally {
      connection.close()
    }
  }

  #openConnection(path: string) {
    return new this.sqlite.oo1.DB(`file:${path}?vfs=multipleciphers-${this.fileSystem}`, 'c')
  }

  #connect(path: string, key?: string): Database {
    const connection = this.#openConnection(path)
    try {
      if (key !== undefined) connection.exec(`${cipher} PRAGMA key='${key.replaceAll("'", "''")}'`)
      // Decrypting a page takes longer than all else in a search. So pages stay in memory (up to 64 MB of a file), and
      // SQLite needn't look whether somebody else changed the file, for which it would decrypt the first one each time.
      connection.exec('PRAGMA cache_size = -65536; PRAGMA locking_mode = EXCLUSIVE')
      connection.exec('SELECT count(*) FROM sqlite_schema') // a wrong key shows only now
      return new Database(this.sqlite, connection)
    } catch (error) {
      connection.close()
      throw error
    }
  }

  /** Takes half as long as when the engine derives the key itself, and is done once for each file. */
  async #deriveKey(password: string, salt: Uint8Array<ArrayBuffer>): Promise<string> {
    const name = `${password} ${bytesToHex(salt)}`
    const known = this.#keys.get(name)
    if (known !== undefined) return known
    const secret = new TextEncoder().encode(password)
    const material = await crypto.subtle.importKey('raw', secret, 'PBKDF2', false, ['deriveBits'])
    const options = { name: 'PBKDF2', hash: 'SHA-512', salt, iterations: 256_000 }
    const key = bytesToHex(new Uint8Array(await crypto.subtle.deriveBits(options, material, 256)))
    this.#keys.set(name, key)
    return key
  }
}
