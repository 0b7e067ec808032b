import { vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import { DatabaseFiles, type FileKey } from './engine/DatabaseFiles'
import { RawFiles } from './engine/RawFiles'
import type { Surroundings } from './engine/Surroundings'
import { loadSqlite } from './engine/sqlite'
import { LocalDatabases } from './LocalDatabases'
import type { TablesOfLearner } from './user/UserDB'

/** The bytes of a database that the statements make. */
export async function makeDatabase(sql: string, password?: string): Promise<Blob> {
  const files = await DatabaseFiles.start(crypto.randomUUID())
  const key: FileKey = { name: 'new.db', password }
  await files.use(key, (database) => database.execute(sql))
  return new Blob([await files.export(key.name)])
}

/**
 * Real databases in memory. They begin with the `starters`, by file name, as if these came with the app. Without a password
 * they aren't encrypted, which saves a tenth of a second each time one is opened.
 */
export async function openTestDatabases({
  starters = {} as Record<string, Blob>,
  password = undefined as string | undefined,
} = {}) {
  const folder = crypto.randomUUID()
  const preferences = new FakePreferences()
  const files = new FakeFiles()
  const lostOwnData = vi.fn()
  const surroundings: Surroundings = {
    preferences,
    files,
    hasStarter: (fileName) => fileName in starters,
    loadStarter: (fileName) => starters[fileName],
    lostOwnData,
    reportError: () => {},
  }
  const databaseFiles = await DatabaseFiles.start(folder)
  const databases = new LocalDatabases(databaseFiles, surroundings, password, new FakeClock())

  /** Overwrites a file that no connection has open, from this byte on. */
  async function damage(fileName: string, from = 4096) {
    const sqlite = await loadSqlite()
    const register = new sqlite.oo1.DB(`file:/${folder}.db?vfs=multipleciphers-unix-none`)
    const path = String(register.selectValue('SELECT path FROM file WHERE name = ?', [fileName]))
    register.close()
    const raw = new RawFiles(sqlite, 'unix-none')
    raw.write(path, raw.read(path).fill(0x5a, from))
  }

  const tablesOf = (userId: string) => databases.userDB.of[userId] as TablesOfLearner

  return { databases, tablesOf, databaseFiles, preferences, files, lostOwnData, damage }
}
