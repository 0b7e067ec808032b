import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import { FakePreferences } from '#/platform/Preferences'
import { StudyReports } from './StudyReports'
import { StudySessionService } from './StudySessionService'

const queueKey = 'study_session_offline_queue_v2'
const offline = { code: -1 }

function start({ queue, now }: { queue?: string; now?: number } = {}) {
  const server = { answer: { code: 200 } as ResultData | Promise<ResultData> }
  const http = new FakeHttp(() => server.answer)
  const preferences = new FakePreferences(queue === undefined ? {} : { [queueKey]: queue })
  const profile = { state: { user: { id: 'anna' } as { id: string } | null } }
  const clock = new FakeClock(now)
  const reports = new StudyReports(http, preferences, profile)
  const service = new StudySessionService(reports, profile, clock)
  const study = async (resourceId: string, ms = 60_000) => {
    service.startSession('word_player', resourceId, 'word')
    await clock.advance(ms)
    service.endSession()
    await clock.advance(0)
  }
  const sent = () => http.requests.map(({ options }) => options.json)
  const waiting = () => ((preferences.getJson(queueKey) ?? []) as { resourceId: string }[]).map((it) => it.resourceId)
  return { server, preferences, profile, clock, reports, service, study, sent, waiting }
}

test('reports what lasted three seconds, on the day on which it began in UTC', async () => {
  const { service, clock, study, sent, preferences } = start({ now: Date.UTC(2026, 2, 9, 23, 59) })
  await study('too short', 2999)
  const sessionId = service.startSession('word_memorize', 'book', 'word')
  expect(service.currentSessionId).toBe(sessionId)
  await clock.advance(3000)
  service.startSession('chat', 'coach', 'chat') // ends the other
  await clock.advance(11 * 60_000)
  service.endSession()
  service.endSession()
  await clock.advance(0)
  const date = '2026-03-09'
  expect(sent()).toEqual([
    { sessionId, resourceType: 'word', resourceId: 'book', activityType: 'word_memorize', durationMs: 3000, date },
    expect.objectContaining({ resourceId: 'coach', durationMs: 660_000, date }),
  ])
  expect(preferences.keys()).toEqual([])
})

test('keeps what it could not send, and sends it in its order with the next success', async () => {
  const { server, study, sent, waiting } = start()
  server.answer = offline
  await study('first')
  await study('second')
  expect(waiting()).toEqual(['first', 'second'])
  expect(sent()).toMatchObject([{ resourceId: 'first' }, { resourceId: 'first' }]) // the second isn't even tried
  server.answer = { code: 200 }
  await study('third')
  expect(sent().slice(2)).toMatchObject([{ resourceId: 'first' }, { resourceId: 'second' }, { resourceId: 'third' }])
  expect(waiting()).toEqual([])
})

test.each([
  [{ code: 400 }, false],
  [{ code: -2, httpStatusCode: 404 }, false],
  [{ code: -2 }, true],
  [{ code: 401 }, true],
  [{ code: 429 }, true],
  [{ code: 503 }, true],
])('after the answer %j the report waits: %s', async (answer, isWaiting) => {
  const { server, study, waiting } = start()
  server.answer = answer
  await study('book')
  expect(waiting()).toEqual(isWaiting ? ['book'] : [])
})

test('is stored before the server answers, since the app may be closed by then', async () => {
  const { server, study, waiting } = start()
  server.answer = new Promise(() => {})
  await study('book')
  expect(waiting()).toEqual(['book'])
})

test('keeps the newest hundred', async () => {
  const { server, study, waiting } = start()
  server.answer = offline
  for (let count = 0; count <= 100; count++) await study(`${count}`)
  expect(waiting()).toHaveLength(100)
  expect([waiting().at(0), waiting().at(-1)]).toEqual(['1', '100'])
})

test('sets an unreadable queue aside and goes on', async () => {
  const { study, sent, preferences } = start({ queue: '[{"sessionId":' })
  await study('book')
  expect(sent()).toHaveLength(1)
  expect(Object.fromEntries(preferences.values)).toEqual({ [`${queueKey}_unreadable`]: '[{"sessionId":' })
})

test('reports time only for the learner who spent it', async () => {
  const { server, profile, service, clock, study, reports, sent, waiting } = start()
  server.answer = offline
  profile.state.user = null // the device has no account yet
  await study('before the first account')
  profile.state.user = { id: 'anna' }
  await study('by anna')
  service.startSession('word_player', 'also by anna', 'word')
  await clock.advance(60_000)
  profile.state.user = { id: 'ben' }
  service.endSession()
  server.answer = { code: 200 }
  await study('by ben')
  expect(waiting()).toEqual(['by anna', 'also by anna'])
  profile.state.user = { id: 'anna' }
  await reports.init()
  expect(waiting()).toEqual([])
  expect(sent().slice(-2)).toMatchObject([{ resourceId: 'by anna' }, { resourceId: 'also by anna' }])
})
