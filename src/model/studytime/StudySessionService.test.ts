import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import { Outboxes } from '#/data/outbox/Outboxes'
import type { Remote } from '#/platform/remote'
import { StudyReports } from './StudyReports'
import { StudySessionService } from './StudySessionService'

const queueKey = 'study_session_offline_queue_v2'
const offline = { code: -1 }

async function start({ queue, now }: { queue?: string; now?: number } = {}) {
  const server = { answer: { code: 200 } as ResultData | Promise<ResultData> }
  const http = new FakeHttp(() => server.answer)
  const { databases, preferences } = await openTestDatabases()
  if (queue !== undefined) preferences.set(queueKey, queue)
  const { itemTable } = (databases as unknown as Remote<LocalDatabases>).waitingDB
  const learner = { state: { id: 'anna' as string | undefined } }
  const clock = new FakeClock(now)
  const restart = () => new StudyReports(http, new Outboxes(preferences, itemTable, clock), preferences, learner)
  const reports = restart()
  let lastReport: Promise<void> | undefined
  const add: StudyReports['add'] = (report) => {
    lastReport = reports.add(report)
    return lastReport
  }
  const service = new StudySessionService({ add, note: (report) => reports.note(report) }, learner, clock)
  const study = async (resourceId: string, ms = 60_000) => {
    service.startSession('word_player', resourceId, 'word')
    await clock.advance(ms)
    service.endSession()
    await lastReport
  }
  const sent = () => http.requests.map(({ options }) => options.json)
  const waiting = async () => {
    const rows = await itemTable.getAll(queueKey, 'anna')
    return rows.map(({ item }) => (item as { resourceId: string }).resourceId)
  }
  return { server, preferences, learner, clock, reports, restart, service, study, sent, waiting }
}

test("reports what lasted three seconds, for the learner's own day on which it began", async () => {
  const { service, clock, study, sent, preferences } = await start({ now: Date.parse('2026-03-09T23:59+08:00') })
  await study('too short', 2999)
  const sessionId = service.startSession('word_memorize', 'book', 'word')
  expect(service.currentSessionId).toBe(sessionId)
  await clock.advance(3000)
  service.startSession('chat', 'coach', 'chat') // ends the other
  await clock.advance(11 * 60_000)
  service.endSession()
  service.endSession()
  await vi.waitFor(() => expect(sent()).toHaveLength(2))
  const date = '2026-03-09'
  expect(sent()).toEqual([
    { sessionId, resourceType: 'word', resourceId: 'book', activityType: 'word_memorize', durationMs: 3000, date },
    expect.objectContaining({ resourceId: 'coach', durationMs: 660_000, date }),
  ])
  expect(preferences.keys()).toEqual([])
})

test('keeps what it could not send, and sends it in its order with the next success', async () => {
  const { server, study, sent, waiting } = await start()
  server.answer = offline
  await study('first')
  await study('second')
  expect(await waiting()).toEqual(['first', 'second'])
  const tried = sent().length
  expect(sent()).toEqual(Array(tried).fill(expect.objectContaining({ resourceId: 'first' }))) // the second has to wait
  server.answer = { code: 200 }
  await study('third')
  const then = sent().slice(tried)
  expect(then).toMatchObject([{ resourceId: 'first' }, { resourceId: 'second' }, { resourceId: 'third' }])
  expect(await waiting()).toEqual([])
})

test('a session that the phone cuts short counts up to its last full minute', async () => {
  const { service, clock, preferences, sent, restart } = await start()
  const sessionId = service.startSession('article_intensive', 'story', 'article')
  await clock.advance(150_000)
  await restart().init()
  expect(sent()).toMatchObject([{ sessionId, resourceId: 'story', durationMs: 120_000 }])
  expect(preferences.keys()).toEqual([])
})

test('a tab that is opened meanwhile costs nothing of a session', async () => {
  const { service, clock, sent, restart } = await start()
  service.startSession('article_intensive', 'story', 'article')
  for (const ms of [150_000, 100_000]) {
    await clock.advance(ms)
    await restart().init()
  }
  await clock.advance(30_000)
  service.endSession()
  await vi.waitFor(() => expect(sent()).toHaveLength(3))
  const reports = sent() as { sessionId: string; durationMs: number }[]
  expect(reports.map(({ durationMs }) => durationMs)).toEqual([120_000, 120_000, 40_000])
  expect(new Set(reports.map(({ sessionId }) => sessionId)).size).toBe(3)
})

test.each([
  [{ code: 400 }, false],
  [{ code: -2, httpStatusCode: 404 }, false],
  [{ code: -2 }, true],
  [{ code: 401 }, true],
  [{ code: 429 }, true],
  [{ code: 503 }, true],
])('after the answer %j the report waits: %s', async (answer, isWaiting) => {
  const { server, study, waiting } = await start()
  server.answer = answer
  await study('book')
  expect(await waiting()).toEqual(isWaiting ? ['book'] : [])
})

test('is stored before the server answers, since the app may be closed by then', async () => {
  const { server, study, waiting } = await start()
  server.answer = new Promise(() => {})
  void study('book')
  await vi.waitFor(async () => expect(await waiting()).toEqual(['book']))
})

test('keeps the newest hundred', async () => {
  const { server, study, waiting } = await start()
  server.answer = offline
  for (let count = 0; count <= 100; count++) await study(`${count}`)
  expect(await waiting()).toHaveLength(100)
  expect([(await waiting()).at(0), (await waiting()).at(-1)]).toEqual(['1', '100'])
})

test('sets an unreadable queue aside and goes on', async () => {
  const { study, sent, preferences } = await start({ queue: '[{"sessionId":' })
  await study('book')
  expect(sent()).toHaveLength(1)
  expect(Object.fromEntries(preferences.values)).toEqual({ [`${queueKey}_unreadable`]: '[{"sessionId":' })
})

test('reports time only for the learner who spent it', async () => {
  const { server, learner, service, clock, study, reports, sent, waiting } = await start()
  server.answer = offline
  learner.state.id = undefined // the device has no account yet
  await study('before the first account')
  learner.state.id = 'anna'
  await study('by anna')
  service.startSession('word_player', 'also by anna', 'word')
  await clock.advance(60_000)
  learner.state.id = 'ben'
  service.endSession()
  server.answer = { code: 200 }
  await study('by ben')
  expect(await waiting()).toEqual(['before the first account', 'by anna', 'also by anna'])
  learner.state.id = 'anna'
  await reports.init()
  expect(await waiting()).toEqual([])
  expect(sent().slice(-2)).toMatchObject([{ resourceId: 'by anna' }, { resourceId: 'also by anna' }])
})
