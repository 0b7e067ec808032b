import type { Database } from '@evolu/sqlite-wasm'
import { RawFiles } from '#/data/databases/engine/RawFiles'
import type { Table } from '#/data/databases/engine/Table'
import { type DatabaseFile, isEncrypted } from '../files.ts'
import { password } from '../password.ts'
import { sqlite } from './sqlite.ts'

/** The engine's own file system in memory. The layer that encrypts lies above it. */
const fileSystem = 'unix-none'
const files = new RawFiles(sqlite, fileSystem)

/** A table and what goes into it. */
export interface Filled {
  table: Table
  rows: object[]
}

/** All that a file holds. */
export interface Contents {
  tables: Filled[]
  /** That of the tables, as the app numbers it. */
  version: number
}

function connect(path: string, isEncrypted: boolean) {
  const database = new sqlite.oo1.DB(`file:${path}?vfs=multipleciphers-${fileSystem}`, 'c')
  if (isEncrypted) {
    // As SQLCipher 4 writes it
    const key = password.replaceAll("'", "''")
    database.exec(`PRAGMA cipher='sqlcipher'; PRAGMA legacy=4; PRAGMA key='${key}'`)
  }
  return database
}

function fill(database: Database, { table, rows }: Filled, hasIndexes: boolean) {
  database.exec(table.createTable)
  const insert = database.prepare(`INSERT ${table.into}`)
  for (const row of rows) insert.bind(table.toValues(row).map((value) => value ?? null)).stepReset()
  insert.finalize()
  if (hasIndexes) for (const statement of table.createIndexes) database.exec(statement)
}

/**
 * The bytes of a new database file. The version is the one that the app's own tables have, so that it keeps these. A starter
 * file goes without the indexes, which the app makes in less time than they would take to come.
 */
export function makeDatabase(file: DatabaseFile, { tables, version }: Contents) {
  const path = '/new.db'
  const database = connect(path, isEncrypted(file))
  // SQLCipher's size of a page, so that the app can encrypt what comes without encryption.
  database.exec(`PRAGMA page_size=4096; PRAGMA user_version=${version}; BEGIN`)
  for (const table of tables) fill(database, table, !file.isStarter)
  database.exec('COMMIT')
  database.close()
  const bytes = files.read(path)
  files.delete(path)
  return bytes
}

/** Works on the bytes of a database file. */
export function useDatabase<T>(file: DatabaseFile, bytes: Uint8Array, work: (database: Database) => T): T {
  const path = '/finished.db'
  files.write(path, bytes)
  const database = connect(path, isEncrypted(file))
  try {
    return work(database)
  } finally {
    database.close()
    files.delete(path)
  }
}
