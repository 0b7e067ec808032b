/*
 * Checks the study figures on their way from stored sessions and server answers to what the pages
 * show. The first cases take single steps: merging older word learning, loading days, reading
 * totals. The later ones run `StudyStatistics`, `TodayStudy` and the functions that add waiting
 * study, with failures and late answers. Most surroundings are small objects made by hand; the
 * last case joins the real repository, reports and outboxes to a fake server that keeps a sum.
 */
import { parse } from 'valibot'
import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Questions } from '#/base/timing/Questions'
import { duringNext } from '#/base/timing/testing'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { openTestDatabases } from '#/data/databases/testing'
import type { HostedTables } from '#/data/hosted/HostedTables'
import { FakeHttp } from '#/data/http/FakeHttp'
import { Outboxes } from '#/data/outbox/Outboxes'
import type { Remote } from '#/platform/remote'
import { addToDays, addToDetail } from './addWaitingStudy'
import { dailyDetailSchema } from './DailyDetail'
import { type DailyStudy, dailyStudySchema } from './DailyStudy'
import { DailyStudyDurationLoaderService } from './DailyStudyDurationLoaderService'
import { mergeDailyStudiesWithLegacyWordDurations } from './mergeDailyStudiesWithLegacyWordDurations'
import { StudyReports } from './StudyReports'
import { StudyRepository } from './StudyRepository'
import { StudyStatistics } from './StudyStatistics'
import { studyStatsSchema } from './StudyStats'
import { TodayStudy } from './TodayStudy'

const date = '2026-03-10'
const goal = { state: { minutes: 10 } }
/**
 * With no reports waiting, the figures come out as the repository and the loader gave them.
 */
const nothingWaits = { getWaiting: async () => [], questions: new Questions() }
/**
 * The schema fills in what a case leaves out, so each case names just the fields that it is about.
 */
const day = (fields: object = {}): DailyStudy => parse(dailyStudySchema, { date, ...fields })

// The older learning is 600,000 ms, ten minutes. With the 300,000 ms already there it makes
// 900,000 ms: enough for a goal of 10 minutes (600,000 ms), too little for one of 20 (1,200,000
// ms). A day without sessions has no goal and counts as reached.
test.each([
  ['a day without sessions', undefined, { studyDurationMs: 600_000, isCheckinSuccess: true }],
  ['a day whose goal it reaches', day({ studyDurationMs: 300_000, goalMinutes: 10 }), { isCheckinSuccess: true }],
  ['a day with a higher goal', day({ studyDurationMs: 300_000, goalMinutes: 20 }), { isCheckinSuccess: false }],
  ['a day that counts words', day({ durationsByResourceType: { word: 1 } }), { studyDurationMs: 0 }],
])('older word learning is added to %s', (_, known, expected) => {
  const studies = known ? [known] : []
  // The 9th has a duration of 0 and must not become a day: the result is expected to have exactly
  // one entry.
  const merged = mergeDailyStudiesWithLegacyWordDurations(studies, { [date]: 600_000, '2026-03-09': 0 })
  expect(merged).toEqual([expect.objectContaining({ date, ...expected })])
})

test.each([
  ['adds up the learning sessions that began on each day of the learner', true, { '2026-03-09': 5, '2026-03-10': 3 }],
  ['keeps the days without the learning sessions', false, { '2026-03-09': 5 }],
])('%s', async (_, isFound, expected) => {
  const session = (start_time: string | null, learning_duration: number) => ({ id: '1', start_time, learning_duration })
  // The day is the one at UTC+8. 07:00 on the 10th is still the 9th in UTC, and 15:59:59 UTC is
  // one second before midnight, so the 10th gets 1 + 2 = 3. The 9 ms fall on the 9th, which counts
  // words already and stays at 5.
  const sessions = [session('2026-03-09T23:50:00+08:00', 9), session('2026-03-10T07:00:00+08:00', 1)]
  // A session without a start belongs to no day, and one that took no time creates none, so
  // neither the 7 nor the 11th turns up.
  const others = [session('2026-03-10T15:59:59.123456+00:00', 2), session(null, 7), session('2026-03-11T00:00:00Z', 0)]
  // When the sessions can't be read, the days of the server must still come back, not null.
  const found = isFound ? { ok: true, value: [...sessions, ...others] } : { ok: false, error: 'unreached' }
  const known = day({ date: '2026-03-09', studyDurationMs: 5, durationsByResourceType: { word: 5 } })
  const hosted = { select: async () => found } as unknown as HostedTables
  const loader = new DailyStudyDurationLoaderService({ today: date, getDaily: async () => [known] }, hosted)
  const days = await loader.load()
  expect(Object.fromEntries(days?.map((one) => [one.date, one.studyDurationMs]) ?? [])).toEqual(expected)
})

test('reads figures with gaps and fractions, for the goal of the moment', async () => {
  const result = { totalStudyDurationMs: 120_000.7, durationsByResourceType: { article: 120_000.7, word: null } }
  const http = new FakeHttp(() => ({ code: 200, result }))
  // In UTC this is still 17:30 on the 10th. The request must carry the 11th, the learner's own
  // day.
  const clock = new FakeClock(Date.parse('2026-03-11T01:30+08:00'))
  const learner = { state: { id: 'anna' } }
  const repository = new StudyRepository(http, { state: { minutes: 30 } }, learner, clock)
  expect(await repository.getStats()).toEqual({
    ...parse(studyStatsSchema, {}),
    totalStudyDurationMs: 120_000,
    durationsByResourceType: { article: 120_000, word: 0 },
  })
  expect(http.requests[0]?.options.params).toEqual({ today: '2026-03-11', goalMinutes: 30 })
})

test('figures of another learner are no answer', async () => {
  const learner = { state: { id: 'anna' } }
  const http = new FakeHttp(() => {
    // The learner changes while the request is under way, so the answer belongs to somebody who is
    // no longer there.
    learner.state.id = 'ben'
    return { code: 200, result: {} }
  })
  const repository = new StudyRepository(http, { state: { minutes: 5 } }, learner, new FakeClock())
  expect(await repository.getStats()).toBeNull()
})

test('days that fail to load leave the totals, and only the newest attempt counts', async () => {
  const stats = parse(studyStatsSchema, { totalCheckinDays: 3 })
  // Each call of `load` leaves its resolver here, which lets the test answer the attempts in an
  // order of its choice.
  const answers: ((days: DailyStudy[] | null) => void)[] = []
  const load = () => new Promise<DailyStudy[] | null>((answer) => answers.push(answer))
  let told: typeof stats | null = stats
  const repository = { today: date, getStats: async () => told }
  // The overview knows today but no totals. Without days, `studiedTodayMs` is taken from it only
  // if both are there, so it stays null below.
  const overview = { state: { today: day() } }
  const statistics = new StudyStatistics(repository, { load }, nothingWaits, goal, overview)
  const attempt = (days: DailyStudy[] | null, index: number) => answers[index]?.(days)

  const first = statistics.load()
  // The loader must have been asked by now. An answer to an attempt that isn't there would be
  // dropped by `?.`, and `await first` would never end.
  attempt(null, 0)
  await first
  expect(statistics.state).toEqual({ status: 'failed', days: [], stats, studiedTodayMs: null })
  // From here on the server tells no totals, and those of the first attempt have to stay.
  told = null
  const retries = [statistics.load(), statistics.load()]
  expect(statistics.state.status).toBe('loading')
  const days = [day({ studyDurationMs: 5 })]
  attempt(days, 2)
  // The older attempt is answered last, and with a failure. Its turn is over, so it must not
  // replace "ready" with "failed".
  attempt(null, 1)
  await Promise.all(retries)
  expect(statistics.state).toEqual({ status: 'ready', days, stats, studiedTodayMs: 5 })
})

test('in a tunnel, the statistics have the totals that the phone knows', async () => {
  const nothing = async () => null
  const stats = parse(studyStatsSchema, { totalCheckinDays: 3 })
  // Here the overview has both totals and today, so today's 5 ms are shown although the days are
  // missing.
  const overview = { state: { stats, today: day({ studyDurationMs: 5 }) } }
  const repository = { today: date, getStats: nothing }
  const statistics = new StudyStatistics(repository, { load: nothing }, nothingWaits, goal, overview)
  await statistics.load()
  expect(statistics.state).toEqual({ status: 'failed', days: [], stats, studiedTodayMs: 5 })
})

test('a day that reaches its goal by what still waits is a check-in, and names come with the server', () => {
  const report = { sessionId: 's', resourceType: 'word', resourceId: 'b', activityType: 'word_memorize', date }
  const waiting = [{ ...report, durationMs: 400_000 }]
  const known = day({ date: '2026-03-09', studyDurationMs: 5, isCheckinSuccess: true })
  const isReached = (days: readonly DailyStudy[]) =>
    addToDays(days, waiting, 10).map(({ date, isCheckinSuccess }) => [date, isCheckinSuccess])
  // The 10th is new here and has just the waiting 400,000 ms, less than the 600,000 ms of the
  // goal.
  expect(isReached([known])).toEqual([
    ['2026-03-09', true],
    [date, false],
  ])
  // Now 200,000 ms are counted already, and the sum meets the goal exactly. The days go in with
  // the later one first and must come out sorted.
  expect(isReached([day({ studyDurationMs: 200_000 }), known])).toEqual([
    ['2026-03-09', true],
    [date, true],
  ])

  const item = (resourceId: string, resourceTitle: string) => ({ resourceType: 'word', resourceId, resourceTitle })
  const detail = parse(dailyDetailSchema, { items: [{ ...item('b', 'Travel'), durationMs: 100 }] })
  // The known book keeps its title and gets 100 + 400,000 ms; the book "c" is added with an empty
  // one.
  expect(addToDetail(detail, [...waiting, { ...report, resourceId: 'c', durationMs: 5 }]).items).toMatchObject([
    { ...item('b', 'Travel'), durationMs: 400_100 },
    { ...item('c', ''), durationMs: 5 },
  ])
})

test('study that gets to the server while the figures are on their way is in them', async () => {
  const report = { sessionId: 's', resourceType: 'word', resourceId: 'b', activityType: 'word_memorize', date }
  const server = { durationMs: 0 }
  // A posted session raises the sum before the answer is made; other requests just read it. The
  // detail has no items, so the check for today rests on its total.
  const http = new FakeHttp(async (path, { json }) => {
    if (path === '/v1/study/session')
      server.durationMs += (json as unknown as typeof report & { durationMs: number }).durationMs
    const studyDurationMs = server.durationMs
    const items = path.endsWith('detail') ? [] : [{ date, studyDurationMs }]
    return { code: 200, result: { items, totalStudyDurationMs: studyDurationMs } }
  })
  const { databases, preferences } = await openTestDatabases()
  const { itemTable } = (databases as unknown as Remote<LocalDatabases>).waitingDB
  const learner = { state: { id: 'anna' } }
  const clock = new FakeClock(Date.parse(`${date}T08:00+08:00`))
  const reports = new StudyReports(http, new Outboxes(preferences, itemTable, clock), preferences, learner)
  const repository = new StudyRepository(http, goal, learner, clock)
  const study = (sessionId: string) => () => reports.add({ ...report, sessionId, durationMs: 60_000, userId: 'anna' })

  const overview = { state: { today: day() } }
  const loader = { load: () => repository.getDaily(date, date) }
  const statistics = new StudyStatistics(repository, loader, reports, goal, overview)
  // One minute is added while the next request is on its way. Days and totals come from separate
  // requests, yet both must end at 60,000 ms: 0 would mean that the minute was lost, 120,000 that
  // it was counted as sent and as waiting.
  duringNext(http, 'request', study('one'))
  await statistics.load()
  expect([statistics.state.days[0]?.studyDurationMs, statistics.state.stats?.totalStudyDurationMs]).toEqual([
    60_000, 60_000,
  ])

  const today = new TodayStudy(repository, reports, { userId: 'anna', get: vi.fn() }, async () => undefined)
  // The same for the page of today: the first minute is on the server already, and the second one
  // makes it 120,000 ms.
  duringNext(http, 'request', study('two'))
  await today.load()
  expect(today.state.detail?.totalStudyDurationMs).toBe(120_000)
})
