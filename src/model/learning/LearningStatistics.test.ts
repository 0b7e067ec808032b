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
const session = (status: string, word: string, endTime: string | null = null) => {
  const content = JSON.stringify([{ word }])
  const id = { id: word, userId: 'anna', createdAt: new Date(clock.now()).toISOString(), endTime }
  return UserWordLearningCompletionLog.create({ ...id, status, content, learningDuration: 0 }, clock)
}

test('adds to the total what no finished session of today has counted, and checks the days of the learner', async () => {
  vi.stubEnv('TZ', 'Asia/Shanghai')
  const summary = { totalLearningSeconds: 100, checkinCalendar: '["2026-05-02", "2026-05-03T20:30:00Z"]' }
  const repository = {
    getUserLearningSummary: async () => summary as never,
    getTodayLearningLogs: async () => [answered('ant', 4000), answered('bee', 7400), answered('cat', 49_600)],
    getTodayCompletionLogs: async () => [session('DONE', 'ant', '2026-05-03T20:30:00Z'), session('DOING', 'bee')],
  }
  const data = new LearningStatistics(repository, { load: async () => [] }, reports)
  await data.load()
  expect(data.state.summary).toMatchObject({ todayLearningSeconds: 61, totalLearningSeconds: 157 })
  expect([...data.state.checkinDates]).toEqual(['2026-05-02', '2026-05-04'])
})

test('a lesson that has just ended counts, also when the last figures are older', async () => {
  let calendar = '[]'
  const repository = {
    getUserLearningSummary: async ({ forceRefresh = false } = {}) => {
      if (forceRefresh && isOnline) calendar = '["2026-05-03T08:30:00Z"]'
      return { totalLearningSeconds: calendar === '[]' ? 100 : 110, checkinCalendar: calendar } as never
    },
    getTodayLearningLogs: async () => [answered('ant', 10_000)],
    getTodayCompletionLogs: async () => [session('DONE', 'ant', '2026-05-03T08:30:00Z')],
  }
  const data = new LearningStatistics(repository, { load: async () => [] }, reports)
  let isOnline = false
  for (const online of [false, true]) {
    isOnline = online
    await data.load()
    expect(data.state.summary?.totalLearningSeconds).toBe(110)
    expect([...data.state.checkinDates]).toEqual(['2026-05-03'])
  }
})

test('figures that cannot be had are no zeros, and no success', async () => {
  const repository = {
    getUserLearningSummary: async () => undefined,
    getTodayLearningLogs: async () => [],
    getTodayCompletionLogs: async () => [],
  }
  const data = new LearningStatistics(repository, { load: async () => [] }, reports)
  expect(await data.load()).toBe(false)
  expect(data.state.summary).toBeNull()
})

test('the minutes of a lesson come as soon as the server has them', async () => {
  const days = { load: vi.fn(async () => []) }
  const nothing = async () => undefined
  const repository = { getUserLearningSummary: nothing, getTodayLearningLogs: nothing, getTodayCompletionLogs: nothing }
  const data = new LearningStatistics(repository, days, reports)
  const close = data.subscribe(() => {})
  reports.value++
  expect(days.load).toHaveBeenCalledOnce()
  close()
})

test('only the newest question for the days counts', async () => {
  const answers: ((days: null) => void)[] = []
  const loader = { load: () => new Promise<null>((answer) => void answers.push(answer)) }
  const data = new LearningStatistics({} as never, loader, reports)
  void data.loadDays()
  const second = data.loadDays()
  answers[0]?.(null)
  await Promise.resolve()
  expect(data.state.status).toBe('loading')
  answers[1]?.(null)
  expect(await second).toBe(false)
  expect(data.state.status).toBe('failed')
})
