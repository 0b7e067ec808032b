import init, { type Sqlite3Static } from '@evolu/sqlite-wasm'

let loading: Promise<Sqlite3Static> | undefined

/** The database engine, loaded when it is first needed. */
export function loadSqlite(): Promise<Sqlite3Static> {
  Object.assign(globalThis, { sqlite3ApiConfig: { warn() {} } }) // hushes a notice about a file system that isn't used
  loading ??= init()
  return loading
}
