import { afterAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { duringNext } from '#/base/timing/testing'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import type { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserWordLearningLog } from '#/data/synced/models/UserWordLearningLog'
import { openPhone, type Phone } from '#/data/synced/testing'
import type { FakePreferences } from '#/platform/Preferences'
import type { LearningDay } from './LearningDay'
import { type LearningResult, learningResults } from './LearningStatus'
import { openLearning } from './testing'
import { WordAnswers } from './WordAnswers'

const { wrong, correct } = learningResults
const dayMs = 24 * 60 * 60 * 1000

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
beforeEach(async () => {
  phone = await openPhone(backend)
  await phone.signIn()
})

const answersOf = ({ repository, supabase, outboxes }: Phone) =>
  new WordAnswers(repository, new SupabaseDataSource(supabase), outboxes)

/** The learning of an app on this phone. What two starts of the same app share is handed over. */
async function open(words: readonly string[] = [], device = phone, preferences?: FakePreferences, now?: number) {
  const app = openLearning(device, preferences, now)
  const { learning, clock, books, ownBooks } = app
  const book = await ownBooks.getOrCreateDefaultBook()
  if (book && words.length > 0) await ownBooks.addWordsToGlossaryBook(book, words)
  await learning.refreshData()

  /** Answers the next word of the day, as the page does. */
  async function answer(result: LearningResult) {
    const task = learning.state.tasks.next()
    if (!task) throw new Error('The day is finished')
    await clock.advance(1000)
    await learning.recordLearningResult({ word: task.word, type: task.type, result, responseTimeMs: 1000 })
    const status = (await supabaseRows('user_word_learning_status')).find((row) => row.word === task.word)
    if (task.type === 'review' ? result !== wrong : status?.learning_status !== 'unseen')
      learning.mark({ ...task, status: 'done' })
    return task.word
  }
  /** Another book, as the page chooses it. */
  async function change(book: UserGlossaryBook | undefined) {
    await books.switchUserGlossaryBook(book?.id ?? '')
    await learning.changeBook()
  }
  return { ...app, answer, change }
}

async function supabaseRows(table: string): Promise<readonly Record<string, unknown>[]> {
  await answersOf(phone).send()
  const answer = await phone.supabase.ask((client) => client.from(table).select())
  return answer.ok ? (answer.value ?? []) : []
}

const todo = ({ state }: LearningDay) => state.tasks.pending.map(({ word }) => word)

const daysToReport = () =>
  phone.databases.waitingDB.itemTable.getAll('finished_learning_days_queue', phone.repository.userId)

test('a day goes from the first answer to its end, and another batch follows on request', async () => {
  const { learning, checkins, answer } = await open(['ant', 'bee', 'cat'])
  onTestFinished(checkins.subscribe(() => {}))
  expect(todo(learning)).toEqual(['ant', 'bee', 'cat'])
  for (let round = 0; round < 9; round++) await answer(correct)
  expect(learning.state.tasks.progress).toEqual({
    ...{ totalLearn: 3, totalReview: 0, completedLearn: 3, completedReview: 0 },
    ...{ totalSteps: 9, completedSteps: 9 },
  })
  expect(await learning.finishDay()).toMatchObject({ status: 'DONE' })
  const [session, ...others] = await supabaseRows('user_word_learning_completion_log')
  expect(others).toEqual([])
  expect(session).toMatchObject({ status: 'DONE', learning_duration: 9000 })
  expect(JSON.parse(String(session?.content))).toContainEqual({ word: 'ant', type: 'learn', errors: 0 })

  await learning.refreshData()
  await vi.waitFor(() => expect(checkins.state.weeklyCheckedDays).toHaveLength(1))
  expect([todo(learning), learning.canAddExtraBatch, await learning.addExtraBatch()]).toEqual([[], false, false])
})

test('a smaller plan ends the day early, and more words follow on request', async () => {
  const { learning, answer, preferences } = await open(['ant', 'bee'])
  for (let round = 0; round < 3; round++) await answer(correct)
  preferences.set('study_words_per_group', '1')
  await learning.loadTodayWords()
  expect([todo(learning), learning.canAddExtraBatch, await learning.addExtraBatch()]).toEqual([[], true, true])
  expect(todo(learning)).toEqual(['bee'])
})

test('the figures of a former book never stand beside the name of another', async () => {
  const { learning, ownBooks, change } = await open(['ant', 'bee'])
  const travel = await ownBooks.createBook('Travel')
  if (travel) await ownBooks.addWordsToGlossaryBook(travel, ['map'])
  const shown = new Set<string>()
  learning.subscribe(() => {
    const { status, currentGlossaryBook, bookLearningStats, tasks } = learning.state
    if (status === 'ready')
      shown.add(`${currentGlossaryBook?.name} ${bookLearningStats.totalWords} ${tasks.all.length}`)
  })
  await change(travel)
  expect([...shown]).toEqual(['Travel 1 1'])
})

test('who has deleted the book that was learned need not wait for the network ever after', async () => {
  const { learning, ownBooks, change } = await open(['ant'])
  const travel = await ownBooks.createBook('Travel')
  if (travel) await ownBooks.addWordsToGlossaryBook(travel, ['map'])
  await change(travel)
  expect(todo(learning)).toEqual(['map'])
  await ownBooks.deleteBook(travel?.id ?? '')
  const repair = backend.behave('GET /data/rest/v1/user_glossary_books', { delayMs: Infinity })
  await learning.refreshData()
  expect(todo(learning)).toEqual(['ant'])
  repair()
})

test('a forgotten review comes round again, also after the app was closed', async () => {
  const { learning, answer, clock } = await open(['ant', 'bee'])
  for (let round = 0; round < 6; round++) await answer(correct)
  await learning.finishDay()
  await clock.advance(dayMs)
  await learning.refreshData()
  expect(learning.state.bookLearningStats).toMatchObject({ reviewingCount: 2, dueReviewCount: 2 })
  expect(await answer(wrong)).toBe('ant')
  expect(learning.state.tasks.next(learning.state.tasks.all[0])?.word).toBe('bee')
  await learning.refreshData()
  expect(todo(learning)).toEqual(['ant', 'bee'])
  expect(await daysToReport()).toEqual([])
})

test('reviews for which a day has no room are still counted when it is done, also in a tunnel', async () => {
  const { learning, answer, clock, preferences } = await open(
    ['ant', 'bee', 'cat'],
    phone,
    undefined,
    Date.now() - dayMs,
  )
  for (let round = 0; round < 9; round++) await answer(correct)
  await learning.finishDay()
  await clock.advance(dayMs)
  preferences.set('review_words_per_group', '2')
  await learning.refreshData()
  phone.device.network = 'none'
  expect(learning.state.tasks.progress).toMatchObject({ totalSteps: 2, completedSteps: 0 })
  for (let round = 0; round < 2; round++) {
    const task = learning.state.tasks.next()
    if (!task) break
    await learning.recordLearningResult({ word: task.word, type: 'review', result: correct })
    learning.mark({ ...task, status: 'done' })
  }
  expect(await learning.finishDay()).toBe('later')
  for (const step of ['done', 'read anew']) {
    const { bookLearningStats, tasks } = learning.state
    expect([step, bookLearningStats.dueReviewCount, tasks.next(), learning.canAddExtraBatch]).toEqual([
      step,
      1,
      undefined,
      true,
    ])
    await learning.refreshData()
  }
})

test('a review that is to be learned anew becomes a new word of the same day', async () => {
  const { learning, answer, clock } = await open(['ant'], phone, undefined, Date.now() - dayMs)
  for (let round = 0; round < 3; round++) await answer(correct)
  await learning.finishDay()
  await clock.advance(dayMs)
  await learning.refreshData()
  expect(learning.state.tasks.all).toMatchObject([{ word: 'ant', type: 'review', status: 'todo' }])
  await learning.resetWordLearningFromList('ant')
  expect(learning.state.tasks.all).toMatchObject([{ word: 'ant', type: 'learn', status: 'todo' }])
})

test('answers in a tunnel are kept, each once, and the day has its tick, though it ends when the network is back', async () => {
  const { learning, checkins, answer, preferences } = await open(['ant', 'bee'])
  onTestFinished(checkins.subscribe(() => {}))
  phone.device.network = 'none'
  for (let round = 0; round < 6; round++) {
    const word = learning.state.tasks.next()?.word ?? ''
    await learning.recordLearningResult({ word, type: 'learn', result: correct, responseTimeMs: 900 })
    if (round % 3 === 2) learning.mark({ word, type: 'learn', status: 'done', correctCount: 3 })
  }
  expect(await learning.finishDay()).toBe('later')
  await vi.waitFor(() => expect(checkins.state.weeklyCheckedDays).toHaveLength(1))
  phone.device.network = 'wifi'
  const again = await open([], phone, preferences)
  await vi.waitFor(async () => expect(await daysToReport()).toEqual([]))
  expect(await supabaseRows('user_word_learning_log')).toHaveLength(6)
  expect(await supabaseRows('user_word_learning_completion_log')).toMatchObject([{ status: 'DONE' }])
  await again.learning.refreshData()
  expect(todo(again.learning)).toEqual([])
  await expect(answer(correct)).rejects.toThrow('finished')
})

test('answers of former days stay with the backend, also those that it gets to know late', async () => {
  const { learning, clock, answer } = await open(['ant'], phone, undefined, Date.now() - 5 * dayMs)
  await answer(wrong)
  phone.device.network = 'none'
  await learning.recordLearningResult({ word: 'ant', type: 'learn', result: correct })
  await clock.advance(5 * dayMs)
  const answersHere = async () => {
    await learning.refreshData({ forceRemote: true })
    const found = await phone.repository.get(UserWordLearningLog)
    return found.ok && found.value.map(({ learningResult }) => learningResult)
  }
  phone.device.network = 'wifi'
  expect(await supabaseRows('user_word_learning_log')).toHaveLength(2)
  expect(await answersHere()).toEqual([])
})

test('a day that is reported late leaves the session of today open', async () => {
  const { learning, clock } = await open(['ant', 'bee'], phone, undefined, Date.now() - dayMs)
  const answer = (word: string) =>
    learning.recordLearningResult({ word, type: 'learn', result: correct, responseTimeMs: 900 })
  phone.device.network = 'none'
  await answer('ant')
  expect(await learning.finishDay()).toBe('later')
  await clock.advance(dayMs)
  await answer('bee')
  phone.device.network = 'wifi'
  await learning.refreshData()
  const sessions = async () =>
    (await supabaseRows('user_word_learning_completion_log')).map(({ status, content }) => `${status} ${content}`)
  await vi.waitFor(async () =>
    expect((await sessions()).toSorted()).toEqual([expect.stringMatching(/^DONE.*ant/), 'IN_PROGRESS []']),
  )
})

test('a phone whose clock is a day ahead asks no word again at once, and holds up nothing afterwards', async () => {
  const { learning, answer } = await open(['ant', 'bee'], phone, undefined, Date.now() + dayMs)
  for (let round = 0; round < 3; round++) await answer(correct)
  await learning.refreshData({ forceRemote: true })
  expect(learning.state.bookLearningStats).toMatchObject({ reviewingCount: 1, dueReviewCount: 0 })
  const { learning: withRightClock } = await open()
  await withRightClock.resetWordLearningFromList('ant')
  expect(withRightClock.state.bookLearningStats).toMatchObject({ unseenCount: 2, reviewingCount: 0 })
})

test('who signs in on this phone goes on where they stood on another one', async () => {
  const other = await openPhone(backend)
  await other.signIn()
  const there = await open(['map'], other)
  for (let round = 0; round < 3; round++)
    await there.learning.recordLearningResult({ word: 'map', type: 'learn', result: correct, responseTimeMs: 900 })
  await answersOf(other).send()

  const { learning } = await open(['ant', 'bee'])
  expect(todo(learning)).toEqual(['ant', 'bee'])
  await phone.signIn(other.deviceId)
  await learning.beginAnew()
  expect(learning.state.tasks.all).toMatchObject([{ word: 'map', type: 'learn', status: 'done' }])
})

test('a new phone goes on with the book of the last session, and does not ask again how to learn it', async () => {
  const { ownBooks, change, answer } = await open(['ant'])
  const travel = await ownBooks.createBook('Travel')
  if (travel) await ownBooks.addWordsToGlossaryBook(travel, ['map'])
  await change(travel)
  await answer(correct)

  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const { learning, guide } = await open([], other)
  expect(learning.state.currentGlossaryBook?.name).toBe('Travel')
  expect(guide.shouldShowGuide(travel?.id ?? '')).toBe(false)
})

test.each([
  ['the learner need not wait any longer', 'patience'],
  ['the words of the book have been read anew', 'book'],
])('what was learned on another phone belongs to the day, also when it comes after %s', async (_, isOver) => {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const { learning, clock } = await open(['map', 'bee'])
  await (await open([], other)).learning.markWordAsFamiliar('map', 'learn')
  await answersOf(other).send()

  let answer = (_: Response) => {}
  const answered = new Promise<Response>((resolve) => {
    answer = resolve
  })
  backend.behave('GET /data/rest/v1/user_word_learning_log', { answer: () => answered, times: 1 })
  let isRefreshed = false
  const refreshing = learning.refreshData({ forceRemote: true }).then(() => {
    isRefreshed = true
  })
  if (isOver === 'book') await learning.refreshData()
  else
    await vi.waitFor(async () => {
      await clock.advance(1500)
      expect(isRefreshed).toBe(true)
    })
  expect(todo(learning)).toEqual(['map', 'bee'])
  answer(Response.json([]))
  await refreshing
  await vi.waitFor(() => expect(todo(learning)).toEqual(['bee']))
})

test('progress that a new phone cannot read is not taken for none, and stays', async () => {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const there = await open(['map', 'bee'], other)
  await there.learning.markWordAsFamiliar('map', 'learn')
  await answersOf(other).send()

  const repair = backend.behave('GET /data/rest/v1/user_word_learning_status', { status: 503 })
  const { learning, preferences } = await open()
  expect([learning.state.status, todo(learning)]).toEqual(['failed', []])
  expect(await learning.recordLearningResult({ word: 'map', type: 'learn', result: wrong })).toBe(true)
  repair()
  await learning.refreshData()
  expect([learning.state.status, todo(learning)]).toEqual(['ready', ['bee']])

  phone.device.network = 'none' // from now on the phone knows
  const again = await open([], phone, preferences)
  expect([again.learning.state.status, todo(again.learning)]).toEqual(['ready', ['bee']])
})

test('who is new can begin in a tunnel', async () => {
  const { preferences } = await open(['ant'])
  phone.device.network = 'none'
  const { learning } = await open([], phone, preferences)
  expect(todo(learning)).toEqual(['ant'])
  expect(await learning.recordLearningResult({ word: 'ant', type: 'learn', result: correct })).toBe(true)
})

test('a word that was begun on two phones goes on where the newer answers left it', async () => {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const [here, there] = [await open(['ant']), await open([], other)]
  const know = async ({ learning, clock }: typeof here) => {
    await clock.advance(1000)
    await learning.recordLearningResult({ word: 'ant', type: 'learn', result: correct, responseTimeMs: 900 })
  }
  await know(here)
  await answersOf(phone).send()
  await know(there)
  await know(there)
  await answersOf(other).send()
  await here.learning.refreshData({ forceRemote: true })
  await know(here)
  await here.learning.refreshData()
  expect(here.learning.state.bookLearningStats.reviewingCount).toBe(1)
})

test('what was learned in a fortnight without a network reaches the other phone, and undoes nothing newer there', async () => {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const know = async ({ learning, clock }: Awaited<ReturnType<typeof open>>, word: string, times: number) => {
    for (let time = 0; time < times; time++) {
      await clock.advance(1000)
      await learning.recordLearningResult({ word, type: 'learn', result: correct, responseTimeMs: 900 })
    }
  }
  const there = await open(['ant', 'bee'], other, undefined, Date.now() - 14 * dayMs)
  await know(there, 'ant', 1)
  await answersOf(other).send()
  const here = await open()
  other.device.network = 'none'
  await know(there, 'ant', 1)
  await know(there, 'bee', 3)
  await know(here, 'ant', 2)
  await answersOf(phone).send()

  other.device.network = 'wifi'
  await answersOf(other).send()
  for (const { learning } of [here, there]) {
    await learning.refreshData({ forceRemote: true })
    expect(learning.state.bookLearningStats).toMatchObject({ unseenCount: 0, reviewingCount: 2 })
  }
})

test('a finished day stays finished when another phone that still has its words answers one', async () => {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const here = await open(['ant', 'bee', 'cat'])
  here.preferences.set('study_words_per_group', '2')
  await here.learning.loadTodayWords()
  const there = await open([], other, here.preferences)
  expect(todo(there.learning)).toEqual(['ant', 'bee'])
  for (let round = 0; round < 6; round++) await here.answer(correct)
  expect(await here.learning.finishDay()).toMatchObject({ status: 'DONE' })

  await there.clock.advance(60_000)
  await there.learning.recordLearningResult({ word: 'ant', type: 'learn', result: wrong, responseTimeMs: 900 })
  await answersOf(other).send()
  for (const { learning } of [here, there]) {
    await learning.refreshData({ forceRemote: true })
    expect([todo(learning), learning.state.bookLearningStats.reviewingCount]).toEqual([[], 2])
  }
})

test('words are learned anew on request, once even when the answer gets lost', async () => {
  const { learning, answer } = await open(['ant', 'bee'])
  for (let round = 0; round < 3; round++) await answer(correct)
  await learning.markWordAsFamiliar('bee', 'learn')
  const operation = crypto.randomUUID()
  const reviewing = new Set(['reviewing'] as const)
  expect(await learning.resetCurrentGlossaryBookProgress(reviewing, operation)).toBe(1)
  expect(await learning.resetCurrentGlossaryBookProgress(reviewing, operation)).toBe(1)
  expect(learning.state.bookLearningStats).toMatchObject({ unseenCount: 1, familiarCount: 1, reviewingCount: 0 })
  const [ant] = (await supabaseRows('user_word_learning_status')).filter(({ word }) => word === 'ant')
  expect(ant).toMatchObject({ learning_status: 'unseen', correct_count: 0 })
  expect(await learning.resetWordLearningFromList('bee')).toBe(true)
  expect(learning.state.bookLearningStats.unseenCount).toBe(2)
})

test('a word that is called familiar while the day is read anew stays counted', async () => {
  const { learning, progress } = await open(['ant', 'bee'])
  duringNext(progress, 'getAllLearningStatuses', () => learning.markWordAsFamiliar('ant', 'learn'))
  await learning.loadTodayWords()
  expect(learning.state.bookLearningStats.familiarCount).toBe(1)
})
