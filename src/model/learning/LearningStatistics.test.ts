import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import { UserWordLearningLog } from '#/data/synced/models/UserWordLearningLog'
import { LearningStatistics } from './LearningStatistics'

const clock = new FakeClock()
const reports = new ValueStore(0)
const answered = (word: string, responseTimeMs: number) =>
  UserWordLearningLog.create(
    {
      userId: 'anna',
      word,
      responseTimeMs,
      learningResult: 3,
      learningType: 1,
      statusBefore: 'unseen',
      statusAfter: 'unseen',
    },
    clock,
  )
const session = (startTime: string) =>
  UserWordLearningCompletionLog.create(
    {
      id: startTime,
      userId: 'anna',
      createdAt: startTime,
      startTime,
      status: 'DONE',
      content: '[]',
      learningDuration: 0,
    },
    clock,
  )

/** What the backend has counted, and what lies on this phone. */
function open({
  summary = {},
  answers = [],
  sessions = [],
  finished = [],
}: {
  summary?: object | null
  answers?: ReturnType<typeof answered>[]
  sessions?: ReturnType<typeof session>[]
  finished?: { bookId: string; at: number; day: string }[]
} = {}) {
  const repository = {
    getUserLearningSummary: async () => (summary ?? undefined) as never,
    getLatestDays: async () => ({ now: clock.now(), answers, sessions }),
    countNewlyMastered: async () => 2,
  }
  return new LearningStatistics(repository, { getWaiting: async () => finished }, { load: async () => [] }, reports)
}

test.each([
  [
    'the backend has counted nothing of today',
    '2026-12-31',
    40,
    { todayLearningSeconds: 61, totalLearningSeconds: 161 },
  ],
  ['it has counted a part of it', '2027-01-01', 40, { todayLearningSeconds: 61, totalLearningSeconds: 121 }],
  ['there is more from another phone', '2027-01-01', 90, { todayLearningSeconds: 90, totalLearningSeconds: 100 }],
])(
  'what was learned today counts at once, also when %s',
  async (_, lastCheckinDate, todayLearningSeconds, expected) => {
    const older = {
      totalLearningDays: 3,
      masteredWordsCount: 5,
      updatedAt: '2026-12-31T10:00:00Z',
      checkinCalendar: '[]',
    }
    const summary = { ...older, totalLearningSeconds: 100, lastCheckinDate, todayLearningSeconds }
    const data = open({ summary, answers: [answered('ant', 11_400), answered('cat', 49_600)] })
    await data.load()
    expect(data.state.summary).toMatchObject({ ...expected, totalLearningDays: 4, masteredWordsCount: 7 })
  },
)

test('a finished day has its tick at once, also in a tunnel, and belongs to the days in a row', async () => {
  const checkinCalendar = '["2026-12-25", "2026-12-29", "2026-12-29T20:30:00Z"]' // the last one was on the 30th in Shanghai
  const finished = [{ bookId: 'a', at: clock.now(), day: '2027-01-01' }]
  const data = open({ summary: { checkinCalendar }, sessions: [session('2026-12-30T23:10:00Z')], finished })
  await data.load()
  expect([...data.state.checkinDates]).toEqual(['2026-12-25', '2026-12-29', '2026-12-30', '2026-12-31', '2027-01-01'])
  expect(data.state.summary).toMatchObject({ totalCheckinDays: 5, consecutiveCheckinDays: 4 })
})

test('figures that cannot be had are no zeros, and no success', async () => {
  const data = open({ summary: null })
  expect(await data.load()).toBe(false)
  expect(data.state.summary).toBeNull()
})

test('the minutes of a lesson come as soon as the server has them', async () => {
  const days = { load: vi.fn(async () => []) }
  const nothing = async () => undefined
  const repository = { getUserLearningSummary: nothing, getLatestDays: nothing, countNewlyMastered: async () => 0 }
  const data = new LearningStatistics(repository, { getWaiting: async () => [] }, days, reports)
  const close = data.subscribe(() => {})
  reports.value++
  expect(days.load).toHaveBeenCalledOnce()
  close()
})

test('only the newest question for the days counts', async () => {
  const answers: ((days: null) => void)[] = []
  const loader = { load: () => new Promise<null>((answer) => void answers.push(answer)) }
  const data = new LearningStatistics({} as never, {} as never, loader, reports)
  void data.loadDays()
  const second = data.loadDays()
  answers[0]?.(null)
  await Promise.resolve()
  expect(data.state.status).toBe('loading')
  answers[1]?.(null)
  expect(await second).toBe(false)
  expect(data.state.status).toBe('failed')
})
