import { afterAll, beforeEach, expect, test } from 'vitest'
import { startBackend } from '#/../backend/server'
import { openPhone, type Phone } from '#/data/synced/testing'
import { TypingHistory } from './TypingHistory'
import { TypingRecords } from './TypingRecords'
import { TypingStatistics } from './TypingStatistics'
import { TypingStatisticsRepository } from './TypingStatisticsRepository'

const dayMs = 24 * 60 * 60 * 1000
const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
let records: TypingRecords
let history: TypingHistory
beforeEach(async () => {
  phone = await openPhone(backend)
  records = new TypingRecords(phone.outboxes, phone.supabase, phone.clock)
  history = new TypingHistory(
    new TypingStatisticsRepository(phone.supabase),
    records,
    phone.supabase.learner,
    phone.clock,
  )
})

const practise = (word: string, errorCount = 0, correct = 10) =>
  records.add({ wordIndex: 0, word, errorCount, hintUsed: false }, new TypingStatistics(0, 60, 10, correct))

test('sums up what was typed, on this day and on those before', async () => {
  await phone.signIn()
  await practise('old')
  await phone.clock.advance(60 * dayMs)
  await practise('cat', 2, 5)
  await practise('dog', 1)
  await practise('cat', 0)
  await phone.clock.advance(dayMs)
  await practise('owl', 1)
  await history.load()
  const { mistakes, days, latestDays, overall } = history.state
  expect(mistakes).toMatchObject([
    { word: 'cat', totalErrors: 2, totalPractices: 2 },
    { word: 'owl', totalErrors: 1, totalPractices: 1 },
    { word: 'dog', totalErrors: 1 },
  ])
  expect(days.map(({ practiceDate }) => practiceDate)).toEqual(['2027-01-01', '2027-03-02', '2027-03-03'])
  expect(latestDays.map(({ wordsPracticed }) => wordsPracticed)).toEqual([3, 1])
  // Each day counts the same: 100 %, 83.3 % and 100 %.
  expect(overall).toMatchObject({ totalWords: 5, daysPracticed: 3 })
  expect(overall?.avgAccuracy).toBeCloseTo((100 + 250 / 3 + 100) / 3)

  phone.device.network = 'none'
  expect(await history.deleteMistake('cat')).toBe(false)
  expect(history.state.mistakes).toHaveLength(3)
  phone.device.network = 'wifi'
  expect(await history.deleteMistake('cat')).toBe(true)
  await history.load()
  expect(history.state.mistakes.map(({ word }) => word)).toEqual(['owl', 'dog'])
})

test('without a learner there is nothing yet, without a network nobody knows', async () => {
  await history.load()
  expect(history.state).toMatchObject({ status: 'ready', overall: null, mistakes: [] })
  await phone.signIn()
  phone.device.network = 'none'
  await history.load()
  expect(history.state.status).toBe('failed')
})
