import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { FakeClock } from '#/base/Clock'
import { SupabaseDataSource } from '#/data/hosted/SupabaseDataSource'
import { openPhone, type Phone } from '#/data/synced/testing'
import { FakePreferences } from '#/platform/Preferences'
import { type LearningResult, learningResults, type TaskType } from './LearningStatus'
import { UserWordLearningRepository } from './UserWordLearningRepository'
import { createAnswer, WordAnswers } from './WordAnswers'

const { wrong, correct } = learningResults
const dayMs = 24 * 60 * 60 * 1000
const procedure = 'POST /data/rest/v1/rpc/keep_word_answers'

const backend = await startBackend()
afterAll(() => backend.close())

let first: Awaited<ReturnType<typeof open>>
let second: typeof first
beforeEach(async () => {
  const phone = await openPhone(backend)
  await phone.signIn()
  first = await open(phone)
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  second = await open(other)
})

/** A phone of the learner's, some days ago. */
async function open(phone: Phone) {
  const clock = new FakeClock(Date.now() - 9 * dayMs)
  const procedures = new SupabaseDataSource(phone.supabase)
  const answers = new WordAnswers(phone.repository, procedures, phone.outboxes)
  const progress = new UserWordLearningRepository(phone.repository, procedures, answers, clock, new FakePreferences())
  const give = async (word: string, type: TaskType, ...results: LearningResult[]) => {
    for (const result of results) {
      await clock.advance(1000)
      const answer = createAnswer({ word, type, result, userGlossaryBookId: null }, progress.userId, clock)
      expect(await answers.add(answer)).toBe(true)
    }
  }
  const look = async () => {
    const statuses = await progress.getAllLearningStatuses()
    return statuses?.map(
      (status) => `${status.word} ${status.learningStatus} ${status.correctCount} ${status.intervalDays}`,
    )
  }
  const countLogs = async () => {
    await answers.send()
    const answer = await phone.supabase.ask((client) => client.from('user_word_learning_log').select())
    return answer.ok ? answer.value?.length : undefined
  }
  return { ...phone, clock, answers, progress, give, look, countLogs }
}

test('a phone that was offline undoes nothing that another one has learned, and its answers are all there', async () => {
  second.device.network = 'none'
  await first.give('ant', 'learn', correct, correct, correct)
  await first.give('bee', 'learn', correct)
  await second.give('ant', 'learn', wrong, correct)
  await second.give('bee', 'learn', correct, correct)
  expect(await second.look()).toEqual(['ant unseen 1 0', 'bee unseen 2 0'])
  await first.answers.send()

  second.device.network = 'wifi'
  const surprised = vi.fn()
  second.answers.surprises.subscribe(surprised)
  expect(await second.countLogs()).toBe(8)
  expect(surprised).toHaveBeenCalled()
  for (const { progress, look } of [first, second]) {
    await progress.getAllLearningStatuses('awaitRemote')
    expect((await look())?.toSorted()).toEqual(['ant reviewing 3 1', 'bee reviewing 3 1'])
  }
})

test('an old list on another phone that is open makes a known word neither new nor wait longer', async () => {
  await first.give('ant', 'learn', correct, correct, correct)
  await first.answers.send()
  await second.progress.getAllLearningStatuses('awaitRemote')
  for (const { clock } of [first, second]) await clock.advance(dayMs)
  await first.give('ant', 'review', correct)
  await first.answers.send()
  await second.give('ant', 'review', correct)
  await second.answers.send()
  expect(await second.look()).toEqual(['ant reviewing 3 6'])
})

test.each([
  ['before the backend has got them', { status: 503 }],
  ['after the backend has got them', { breakAfter: 0 }],
])('answers count once when the connection breaks %s', async (_, behaviour) => {
  const repair = backend.behave(procedure, behaviour)
  await first.give('ant', 'learn', correct)
  expect(await first.answers.send()).toBe(false)
  repair()
  await first.give('ant', 'learn', correct)
  expect(await first.look()).toEqual(['ant unseen 2 0'])
  expect(await first.countLogs()).toBe(2)
  expect(await first.look()).toEqual(['ant unseen 2 0'])
})

test('what cannot be read is not taken for new', async () => {
  await first.give('ant', 'learn', correct, correct, correct)
  await first.answers.send()
  await first.clock.advance(dayMs)
  const read = vi.spyOn(first.databases.syncedDB, 'read').mockRejectedValue(new Error('The disk is busy'))
  expect([await first.look(), await first.progress.getLatestDays()]).toEqual([undefined, undefined])
  await first.give('ant', 'review', correct)
  expect(await first.answers.send()).toBe(false)
  read.mockRestore()
  expect(await first.look()).toEqual(['ant reviewing 3 6'])
  expect(await first.countLogs()).toBe(4)
  expect(await first.look()).toEqual(['ant reviewing 3 6'])
})

test('an answer of this phone does not keep it from asking for what another one has learned before', async () => {
  await second.give('bee', 'learn', correct)
  expect(await second.answers.send()).toBe(true)
  const askSince = async () => {
    await second.progress.getAllLearningStatuses('awaitRemote')
    return backend.received('GET /data/rest/v1/user_word_learning_status').at(-1)?.query.synced_at
  }
  expect(await askSince()).toBeUndefined()
  const since = await askSince()
  expect(since).toBeDefined()
  await second.give('cat', 'learn', correct)
  expect(await second.answers.send()).toBe(true)
  expect(await askSince()).toBe(since)
})
