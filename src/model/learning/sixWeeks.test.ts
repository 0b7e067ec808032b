import { afterAll, expect, test } from 'vitest'
import { startBackend } from '#/../backend/server'
import { dayOf, endOfDay, startOfDay } from '#/base/dates/calendar'
import { openPhone } from '#/data/synced/testing'
import { FakePreferences } from '#/platform/Preferences'
import { LearningStatistics } from './LearningStatistics'
import { isDue, learningResults } from './LearningStatus'
import { openLearning } from './testing'

const { wrong, correct } = learningResults
const dayMs = 24 * 60 * 60 * 1000

const backend = await startBackend()
afterAll(() => backend.close())

const firstDay = startOfDay(Date.now(), -42)
const daysOff = [5, 12, 13, 24, 33]
const [dayOfOtherBook, dayOfOtherPhone] = [14, 21]
/** Mornings before eight, evenings, and nights in which the day's words take until after midnight. */
const hours = [7.2, 20, 23.95]

const wordsOf = (name: string, count: number) => Array.from({ length: count }, (_, index) => `${name}${index}`)

/** A third of the new words is gone on the next day, and later on now and then another one. */
const isForgotten = (word: string, round: number) => (Number(/\d+/.exec(word)) + round) % (round === 0 ? 3 : 8) === 0

// Thousands of answers, each stored: half a minute, and many times that on a machine that is busy with other things.
const patience = { timeout: 900_000 }

test('for six weeks, words come back in time and each day of learning has its tick', patience, async () => {
  const days: string[] = []
  const rounds = new Map<string, number>()
  /** On the last day of learning. */
  let forgotten: string[] = []
  let phone = await openPhone(backend)
  await phone.signIn()
  let preferences = new FakePreferences()

  for (let day = 0; day < 42; day++) {
    if (daysOff.includes(day)) continue
    if (day === dayOfOtherPhone) {
      const { deviceId } = phone
      phone = await openPhone(backend)
      await phone.signIn(deviceId)
      preferences = new FakePreferences()
    }
    const start = startOfDay(firstDay, day) + (hours[day % hours.length] ?? 0) * 3_600_000
    const { learning, clock, books, ownBooks, progress, reminder, reminders } = openLearning(phone, preferences, start)
    if (day === 0) {
      const collection = await ownBooks.getOrCreateDefaultBook()
      if (collection) await ownBooks.addWordsToGlossaryBook(collection, wordsOf('old', 400))
    }
    if (day === dayOfOtherBook) {
      const exam = await ownBooks.createBook('Exam')
      if (exam) await ownBooks.addWordsToGlossaryBook(exam, wordsOf('new', 600))
      await books.switchUserGlossaryBook(exam?.id ?? '')
    }
    await reminder.choose({ isEnabled: true, hour: 20, minute: 30 })
    await learning.refreshData()
    const { tasks, bookLearningStats, currentGlossaryBook } = learning.state
    expect(currentGlossaryBook?.name).toBe(day < dayOfOtherBook ? 'My Vocabulary' : 'Exam')

    const statuses = (await progress.getAllLearningStatuses()) ?? []
    const due = statuses.filter((status) => status.learningStatus === 'reviewing' && isDue(status, start))
    const reviews = learning.getWordsLeft('review')
    expect(tasks.progress).toMatchObject({ totalLearn: 20, totalReview: Math.min(100, due.length) })
    expect(bookLearningStats.dueReviewCount).toBe(due.length)
    expect(reviews).toEqual(expect.arrayContaining(forgotten))
    for (const { nextReviewAt } of due) expect(Date.parse(nextReviewAt ?? '')).toBeGreaterThan(start - 4 * dayMs)

    forgotten = []
    let answers = 0
    phone.device.network = 'none' // a day's answers go to the backend together
    for (let task = tasks.next(); task; task = learning.state.tasks.next(task)) {
      const { word, type, correctCount } = task
      const round = rounds.get(word) ?? 0
      const isKnown = type === 'learn' || forgotten.includes(word) || !isForgotten(word, round)
      if (!isKnown) forgotten.push(word)
      else if (type === 'review') rounds.set(word, round + 1)
      await clock.advance(5000)
      await learning.recordLearningResult({ word, type, result: isKnown ? correct : wrong, responseTimeMs: 5000 })
      const isDone = isKnown && (type === 'review' || correctCount === 2)
      learning.mark({ ...task, correctCount: correctCount + 1, status: isDone ? 'done' : 'todo' })
      if (++answers === 50) await learning.refreshData() // the app was closed for a moment, at night past midnight
    }
    phone.device.network = 'wifi'
    expect(await learning.finishDay()).toMatchObject({ status: 'DONE' })
    expect(reminders.scheduled.get('learning_reminder')?.skippedUntil).toBe(endOfDay(start))
    days.push(dayOf(start))
  }

  const { progress, finishedDays } = openLearning(phone, preferences)
  const statistics = new LearningStatistics(
    progress,
    finishedDays,
    { load: async () => [] },
    { subscribe: () => () => {} },
  )
  await statistics.load()
  expect([...statistics.state.checkinDates]).toEqual(days)
})
