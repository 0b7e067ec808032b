import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PGlite } from '@electric-sql/pglite'
import { expect, onTestFinished, test } from 'vitest'
import { openDatabase } from './database'
import { Hosted } from './Hosted'
import { startProject } from './startProject'
import { TestLearner } from './TestLearner'

test("a learner's rows and session outlive a restart", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-data-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const first = new Hosted(startProject(folder))
  const session = await first.openSession('anna')
  await new TestLearner(first, session.user.id).add({ statuses: { apple: 'done' } })
  await first.close()

  const second = new Hosted(startProject(folder))
  onTestFinished(() => second.close())
  const { refresh_token } = session
  const refreshed = await second.ask('/auth/v1/token?grant_type=refresh_token', { refresh_token })
  expect(refreshed.user.id).toBe(session.user.id)
  expect((await second.openSession('anna')).user.id).toBe(session.user.id)
  expect(await new TestLearner(second, session.user.id).rows('user_word_learning_status')).toHaveLength(1)
})

test('tells times in UTC wherever the machine stands, as a hosted project does', async () => {
  expect(new Date(0).getHours()).not.toBe(0)
  const db = await openDatabase()
  onTestFinished(() => db.close())
  const { rows } = await db.query(`select to_json('2027-01-01 08:00+08'::timestamptz) as time`)
  expect(rows).toEqual([{ time: '2027-01-01T00:00:00+00:00' }])
})

test('leaves data of another version as they are, and says what to do', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrino-data-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const data = join(folder, 'database')
  const other = await openDatabase(data)
  await other.exec("insert into supabase_migrations.schema_migrations (version) values ('20200101000000')")
  await other.close()
  await expect(openDatabase(data)).rejects.toThrow(`${folder} was made by another version`)
  const kept = await PGlite.create(data)
  onTestFinished(() => kept.close())
  expect((await kept.query('select from auth.users')).rows).toEqual([])
})
