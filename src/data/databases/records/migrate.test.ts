/*
 * Checks that files left by older versions, or by a migration that stopped halfway, end up like a
 * file made today, with their rows intact. Each test first writes the old state straight through
 * `databaseFiles` and only then uses `syncedDB`, whose preparation migrates the file. The measure
 * is a second set of databases that never held an old file, so a new table or column needs no
 * change here.
 */
import { expect, test } from 'vitest'
import type { Database } from '#/data/databases/engine/Database'
import { openTestDatabases } from '#/data/databases/testing'
import { syncedModels } from '#/data/synced/syncedModels'
import { oldVersions } from './oldVersions'

/**
 * Has to be the name that SyncedDB gives its file, or the old state would lie in a file that is
 * never migrated.
 */
const key = { name: 'corvella.sqlite' }

/** Makes the file as the first so many versions of the app left it, with two rows. */
function makeOldFile(database: Database, versionCount: number) {
  database.execute('CREATE TABLE MigrationVersions(version INTEGER PRIMARY KEY)')
  for (const [version, changes, indexes] of oldVersions.slice(0, versionCount)) {
    database.execute(changes)
    for (const [table, lists] of Object.entries(indexes)) {
      for (const list of lists) {
        // A list such as 'session_id, word' gives index_WordAssessmentItem_on_session_id_word;
        // with ' UNIQUE' in it, the name is the same and only the kind differs.
        const columns = list.replace(' UNIQUE', '')
        const kind = list === columns ? 'INDEX' : 'UNIQUE INDEX'
        database.execute(`CREATE ${kind} index_${table}_on_${columns.replaceAll(', ', '_')} ON ${table}(${columns})`)
      }
    }
    database.run('INSERT INTO MigrationVersions VALUES (?)', version)
  }
  // Only `user_id` is given, which is enough to see later whether the rows survived.
  for (const table of ['UserGlossaryBook', 'UserWordLearningCompletionLog'])
    database.execute(`INSERT INTO ${table} (user_id) VALUES ('anna')`)
}

/** Columns and indexes of every table, and the versions. */
const describe = (database: Database) => ({
  columns: database.rows(
    `SELECT t.name AS table_name, c.name, c.type, c.pk FROM pragma_table_list AS t, pragma_table_info(t.name) AS c
     WHERE t.schema = 'main' AND t.name NOT LIKE 'sqlite%' ORDER BY t.name, c.cid`,
  ),
  indexes: database.rows(
    `SELECT i.name, i."unique", group_concat(c.name) AS columns FROM pragma_table_list AS t, pragma_index_list(t.name) AS i,
     pragma_index_info(i.name) AS c WHERE t.schema = 'main' AND i.origin = 'c' GROUP BY i.name ORDER BY i.name`,
  ),
  versions: database.rows('SELECT version FROM MigrationVersions ORDER BY version'),
})

test.each(oldVersions.map(([version], index) => [version, index + 1]))(
  'brings a file of version %i up to date',
  async (_, count) => {
    const newest = (await openTestDatabases()).databases.syncedDB
    const { databases, databaseFiles } = await openTestDatabases()
    await databaseFiles.use(key, (database) => makeOldFile(database, count))
    // Columns are compared in their order within the table, so one added in another place would
    // fail here.
    expect(await databases.syncedDB.use(describe)).toEqual(await newest.use(describe))
    // The join has no condition and gives every pair: 1 × 1 = 1 row. A lost row would make it 0, a
    // doubled one 2. Both columns are called `user_id`, so one property is left of them.
    const kept = `SELECT b.user_id, l.user_id FROM UserGlossaryBook AS b, UserWordLearningCompletionLog AS l`
    expect(await databases.syncedDB.use((database) => database.rows(kept))).toEqual([{ user_id: 'anna' }])
  },
)

test('goes on where a migration broke off', async () => {
  const newest = (await openTestDatabases()).databases.syncedDB
  const { databases, databaseFiles } = await openTestDatabases()
  await databaseFiles.use(key, (database) => {
    // The versions say that all is done although columns, a table's contents and an index are
    // missing below, so the migration can't rely on the versions alone.
    makeOldFile(database, oldVersions.length)
    database.execute(`ALTER TABLE UserGlossaryBook DROP COLUMN file_path; ALTER TABLE UserGlossaryBook DROP COLUMN word_count;
      DROP TABLE UserVoiceTone; CREATE TABLE UserVoiceTone (_store_id INTEGER PRIMARY KEY);
      DROP INDEX index_WordAssessmentItem_on_session_id_word`)
  })
  expect(await databases.syncedDB.use(describe)).toEqual(await newest.use(describe))
})

test('shows what was stored before a field came, which has its usual value or may be null', async () => {
  const { databases, databaseFiles } = await openTestDatabases()
  await databaseFiles.use(key, (database) => {
    makeOldFile(database, oldVersions.length)
    database.execute('DELETE FROM UserGlossaryBook; DELETE FROM UserWordLearningCompletionLog')
    // Goes before the rows are inserted, so that they are stored without a status.
    database.execute('ALTER TABLE UserGlossaryBook DROP COLUMN status')
    for (const { name } of syncedModels) {
      const columns = database.rows('SELECT name FROM pragma_table_info(?)', name).map((column) => column.name)
      // Asks the file for its columns, so that every column there gets a value, and those that the
      // migration adds later are the only ones without.
      database.execute(`INSERT INTO ${name} (${columns}) VALUES (${columns.map(() => 1)})`)
    }
  })
  // The name and one record make 2; the name is in the list so that a failure shows which model it
  // was.
  for (const { name } of syncedModels) expect([name, ...(await databases.syncedDB.read(name, {}))]).toHaveLength(2)
  // The usual value has to count when rows are filtered, too, not only in the record that comes
  // out.
  const normal = { where: { status: 'NORMAL' } }
  expect(await databases.syncedDB.read('UserGlossaryBook', normal)).toMatchObject([{ status: 'NORMAL' }])
})
