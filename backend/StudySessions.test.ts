import { appendFileSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, expect, test } from 'vitest'
import { ask, signIn } from './ask'
import { StudySessions } from './StudySessions'
import { yearOfStudy } from './seed/study'
import { startBackend } from './server'

const folder = mkdtempSync(join(tmpdir(), 'tavrino-study-'))
const file = join(folder, 'study.jsonl')
afterEach(() => rmSync(file, { force: true }))
afterAll(() => rmSync(folder, { recursive: true }))

let count = 0
const session = (date: string, minutes: number, resourceId = 'book') => ({
  sessionId: `s${++count}`,
  resourceType: 'word',
  resourceId,
  activityType: 'word_player',
  durationMs: minutes * 60_000,
  date,
})

test('counts a session once, for its learner, also after a restart', () => {
  const before = new StudySessions(file)
  const known = session('2026-03-10', 12)
  before.add('anna', known)
  before.add('ben', session('2026-03-10', 1))
  const after = new StudySessions(file)
  after.add('anna', known)
  after.add('anna', session('2026-03-10', 3))
  expect(after.studiedOn('anna', '2026-03-10')).toEqual([
    { resourceType: 'word', resourceId: 'book', durationMs: 15 * 60_000 },
  ])
})

test('goes on after a machine that stopped in the middle of a line', () => {
  new StudySessions(file).add('anna', session('2026-03-10', 12))
  appendFileSync(file, '{"account":"anna","session":{"sess')
  new StudySessions(file).add('anna', session('2026-03-11', 5))
  expect(new StudySessions(file).daily('anna').map(({ date }) => date)).toEqual(['2026-03-10', '2026-03-11'])
})

test('judges each day by the goal that held on it', () => {
  const studied = new StudySessions(file)
  for (const date of ['2026-03-08', '2026-03-09', '2026-03-10', '2026-03-11']) studied.add('anna', session(date, 10))
  studied.setGoal('anna', '2026-03-09', 5, 'phone')
  studied.setGoal('anna', '2026-03-11', 30, 'phone')
  const days = studied.daily('anna', '2026-03-08', '2026-03-11')
  expect(days.map(({ goalMinutes, isCheckinSuccess }) => [goalMinutes, isCheckinSuccess])).toEqual([
    [5, true],
    [5, true],
    [5, true],
    [30, false],
  ])
})

test('a goal holds until the learner chooses another one, whatever an older phone still takes for it', () => {
  const studied = new StudySessions(file)
  const date = '2026-03-10'
  studied.add('anna', session(date, 10))
  const goalAfter = (device: string, goal: number, sessions = studied) => {
    sessions.setGoal('anna', date, goal, device)
    return sessions.daily('anna')[0]?.goalMinutes
  }
  expect([goalAfter('phone', 30), goalAfter('tablet', 5), goalAfter('phone', 30)]).toEqual([30, 30, 30])
  expect([goalAfter('tablet', 20), goalAfter('phone', 30, new StudySessions(file))]).toEqual([20, 20])
})

test.each([
  ['today is reached', ['2026-02-28', '2026-03-01', '2026-03-02'], 3],
  ['today is still open', ['2026-02-28', '2026-03-01'], 2],
  ['yesterday was missed', ['2026-02-27', '2026-02-28'], 0],
])('the streak when %s', (_, dates, streak) => {
  const studied = new StudySessions(file)
  for (const date of dates) studied.add('anna', session(date, 5))
  studied.add('anna', session('2026-03-02', 0))
  expect(studied.stats('anna', '2026-03-02').currentCheckinStreak).toBe(streak)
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
