import { expect, test } from 'vitest'
import { Accounts } from './accounts/Accounts'
import { ask, signIn } from './ask'
import { StudySessions } from './StudySessions'
import { yearOfStudy } from './seed/study'
import { startBackend } from './server'
import { openTestDatabase } from './testing'

let count = 0
const session = (date: string, minutes: number, resourceId = 'book') => ({
  sessionId: `s${++count}`,
  resourceType: 'word',
  resourceId,
  activityType: 'word_player',
  durationMs: minutes * 60_000,
  date,
})

async function open() {
  const db = await openTestDatabase()
  const accounts = new Accounts(db)
  const [anna, ben] = [await accounts.ofDevice('anna'), await accounts.ofDevice('ben')]
  return { accounts, studied: new StudySessions(db), anna, ben }
}

test('counts a session once, for its learner, and those of an account that has become another one', async () => {
  const { accounts, studied, anna, ben } = await open()
  const known = session('2026-03-10', 12)
  const others = [session('2026-03-10', 1, 'other'), session('2026-03-10', 3)]
  await Promise.all([known, known, ...others].map((one) => studied.add(anna.id, one)))
  await studied.add(ben.id, known, session('2026-03-10', 5))
  expect(await studied.studiedOn(ben.id, '2026-03-10')).toMatchObject([{ durationMs: 17 * 60_000 }])
  await accounts.moveInto(anna, ben)
  expect(await studied.studiedOn(ben.id, '2026-03-10')).toEqual(
    expect.arrayContaining([
      { resourceType: 'word', resourceId: 'book', durationMs: 20 * 60_000 },
      { resourceType: 'word', resourceId: 'other', durationMs: 60_000 },
    ]),
  )
})

test('judges each day by the goal that held on it', async () => {
  const { studied, anna } = await open()
  const dates = ['2026-03-08', '2026-03-09', '2026-03-10', '2026-03-11']
  await studied.add(anna.id, ...dates.map((date) => session(date, 10)))
  await studied.setGoal(anna.id, '2026-03-09', 5, 'phone')
  await studied.setGoal(anna.id, '2026-03-11', 30, 'phone')
  const days = await studied.daily(anna.id, '2026-03-08', '2026-03-11')
  expect(days.map(({ goalMinutes, isCheckinSuccess }) => [goalMinutes, isCheckinSuccess])).toEqual([
    [5, true],
    [5, true],
    [5, true],
    [30, false],
  ])
})

test('a goal holds until the learner chooses another one, whatever an older phone still takes for it', async () => {
  const { studied, anna } = await open()
  const date = '2026-03-10'
  await studied.add(anna.id, session(date, 10))
  const heard: unknown[] = []
  for (const [device, goal] of [
    ['phone', 30],
    ['tablet', 5],
    ['phone', 30],
    ['tablet', 20],
    ['phone', 30],
  ] as const) {
    await studied.setGoal(anna.id, date, goal, device)
    heard.push((await studied.daily(anna.id))[0]?.goalMinutes)
  }
  expect(heard).toEqual([30, 30, 30, 20, 20])
})

test.each([
  ['today is reached', ['2026-02-28', '2026-03-01', '2026-03-02'], 3],
  ['today is still open', ['2026-02-28', '2026-03-01'], 2],
  ['yesterday was missed', ['2026-02-27', '2026-02-28'], 0],
])('the streak when %s', async (_, dates, streak) => {
  const { studied, anna } = await open()
  await studied.add(anna.id, ...dates.map((date) => session(date, 5)), session('2026-03-02', 0))
  expect((await studied.stats(anna.id, '2026-03-02')).currentCheckinStreak).toBe(streak)
})

test('answers the app with a year of study, and refuses what is none', async () => {
  const backend = await startBackend()
  await backend.seed({ study: yearOfStudy('2026-12-31') })
  const token = await signIn(backend)
  const get = async (path: string) => (await ask(backend, 'GET', path, { token })).result
  expect(await get('/v1/study/stats?today=2026-12-31&goalMinutes=5')).toMatchObject({ totalActiveDays: 313 })
  const { items } = (await get('/v1/study/daily?from=2026-12-01&to=2026-12-31')) as { items: { date: string }[] }
  expect([items.length, items.at(0)?.date, items.at(-1)?.date]).toEqual([27, '2026-12-01', '2026-12-31'])
  const json = { ...session('2026-12-31', 1), date: 'yesterday' }
  expect(await ask(backend, 'POST', '/v1/study/session', { token, json })).toMatchObject({ code: 400 })
  await backend.close()
})
