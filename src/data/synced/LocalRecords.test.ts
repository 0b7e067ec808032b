/*
 * Checks how LocalRecords merges answers of the backend with what happened here while they were on
 * their way. The tests open test databases of their own and play the backend through the callback
 * given to refresh or refreshAll. Whatever runs inside that callback falls between question and
 * answer, so the order of statements there is the race under test.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { refusal, success } from '#/base/Outcome'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import type { Remote } from '#/platform/remote'
import { LocalRecords } from './LocalRecords'
import { UserGlossaryBook } from './models/UserGlossaryBook'
import { UserVoiceTone } from './models/UserVoiceTone'

test('an answer that was on its way during a change is older than the change', async () => {
  const { databases } = await openTestDatabases()
  const records = new LocalRecords(databases as unknown as Remote<LocalDatabases>)
  const [renamed, deleted, sent] = ['renamed', 'deleted', 'sent'].map((displayName) =>
    UserVoiceTone.create({ userId: 'anna', key: displayName, displayName, audioUrl: 'x' }, new FakeClock()),
  ) as [UserVoiceTone, UserVoiceTone, UserVoiceTone]
  const model = UserVoiceTone.name
  await records.change({ model, saved: [renamed, deleted, sent] })

  // While the callback runs, the list of this refresh is registered, so change and touch add to
  // it. The answer is taken first and therefore still has the old name and the deleted record, and
  // lacks the one just sent.
  await records.refresh(UserVoiceTone, {}, async () => {
    const answer = [renamed, deleted].map((record) => UserVoiceTone.toRemoteRow(record))
    await records.change({ model, saved: [{ ...renamed, displayName: 'new name' }] })
    await records.change({ model, removed: { id: deleted.id } })
    records.touch({ model, saved: [sent] }) // it had waited, and the backend has just got it
    return success(answer)
  })
  const names = (await records.read(UserVoiceTone, {})).map(({ displayName }) => displayName)
  expect(names).toEqual(['new name', 'sent'])
})

test('records of several kinds are replaced together, or not at all', async () => {
  const { databases } = await openTestDatabases()
  const records = new LocalRecords(databases as unknown as Remote<LocalDatabases>)
  const clock = new FakeClock()
  const voice = UserVoiceTone.create({ userId: 'anna', key: 'old', displayName: 'old', audioUrl: 'x' }, clock)
  await records.change({ model: UserVoiceTone.name, saved: [voice] })
  const questions = [
    { model: UserVoiceTone, query: {} },
    { model: UserGlossaryBook, query: {} },
  ]
  const names = async () => (await records.read(UserVoiceTone, {})).map(({ displayName }) => displayName)
  // The voices would be emptied and the books are refused. Since refreshAll returns before it
  // replaces anything, 'old' survives; with two successes it goes.
  const refused = await records.refreshAll(questions, async ({ model }) =>
    model === UserVoiceTone ? success([]) : refusal('unreached'),
  )
  expect([refused.ok, await names()]).toEqual([false, ['old']])
  await records.refreshAll(questions, async () => success([]))
  expect(await names()).toEqual([])
})

test('an answer that has been on its way for longer does not replace a newer one', async () => {
  const { databases } = await openTestDatabases()
  const records = new LocalRecords(databases as unknown as Remote<LocalDatabases>)
  const voice = (displayName: string) =>
    UserVoiceTone.create({ id: 'voice', userId: 'anna', key: 'key', displayName, audioUrl: 'x' }, new FakeClock())
  const answer = (name: string) => success([UserVoiceTone.toRemoteRow(voice(name))])
  // The inner refresh ends first and pushes the id 'voice' onto the list of the outer one, which
  // began earlier. The outer answer, 'old', may then no longer replace that record.
  await records.refresh(UserVoiceTone, {}, async () => {
    const older = answer('old')
    await records.refresh(UserVoiceTone, {}, async () => answer('new'))
    return older
  })
  expect(await records.read(UserVoiceTone, {})).toMatchObject([{ displayName: 'new' }])
})
