import type { Database } from '#/data/databases/engine/Database'
import { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import { syncedModels } from '#/data/synced/syncedModels'

/** Every version that the tables have had. A change that `complete` can't make gets a new one, and its steps below. */
const versions = [
  20250105000000, 20250729141229, 20250730032604, 20250805094346, 20250805102145, 20250820095143, 20251122000000,
  20251217155114, 20251217155851, 20260730163501,
]

/** Brings a file of any version up to date, also one whose last migration broke off. */
export function migrate(database: Database) {
  database.execute('CREATE TABLE IF NOT EXISTS MigrationVersions(version INTEGER PRIMARY KEY)')

  // 20250805094346: the backend's times became texts as it writes them. Those of before are fetched again.
  const { name } = UserWordLearningCompletionLog.table
  const [createdAt] = database.rows('SELECT type FROM pragma_table_info(?) WHERE name = ?', name, 'created_at')
  if (createdAt?.type === 'DATETIME')
    database.execute(`DROP INDEX IF EXISTS index_${name}_on_created_at; ALTER TABLE ${name} DROP COLUMN created_at`)

  for (const { table } of syncedModels) database.complete(table)
  for (const version of versions) database.run('INSERT OR IGNORE INTO MigrationVersions(version) VALUES(?)', version)
}
