import type { Database } from '@evolu/sqlite-wasm'
import { RawFiles } from '#/data/databases/engine/RawFiles'
import type { Table } from '#/data/databases/engine/Table'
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

function connect(path: string, isEncrypted: boolean) {
  const database = new sqlite.oo1.DB(`file:${path}?vfs=multipleciphers-${fileSystem}`, 'c')
  if (isEncrypted) {
    // As SQLCipher 4 writes it
    const key = password.replaceAll("'", "''")
    database.exec(`PRAGMA cipher='sqlcipher'; PRAGMA legacy=4; PRAGMA key='${key}'`)
  }
  return database
}

function fill(database: Database, { table, rows }: Filled) {
  database.exec(table.createTable)
  const insert = database.prepare(`INSERT ${table.into}`)
  for (const row of rows) insert.bind(table.toValues(row).map((value) => value ?? null)).stepReset()
  insert.finalize()
  for (const statement of table.createIndexes) database.exec(statement)
}

/** The bytes of a new database file. The version is the one that the app's own tables have, so that it keeps these. */
export function makeDatabase(tables: Filled[], version: number, isEncrypted: boolean) {
  const path = '/new.db'
  const database = connect(path, isEncrypted)
  database.exec(`PRAGMA user_version=${version}; BEGIN`)
  for (const table of tables) fill(database, table)
  database.exec('COMMIT')
  database.close()
  const bytes = files.read(path)
  files.delete(path)
  return bytes
}

/** Works on the bytes of a database file. */
export function useDatabase<T>(bytes: Uint8Array, isEncrypted: boolean, work: (database: Database) => T): T {
  const path = '/finished.db'
  files.write(path, bytes)
  const database = connect(path, isEncrypted)
  try {
    return work(database)
  } finally {
    database.close()
    files.delete(path)
  }
}
