import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { openPhone, type Phone } from '#/data/synced/testing'
import { DictationRecords } from './DictationRecords'
import { DictationRun } from './DictationRun'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
let records: DictationRecords
beforeEach(async () => {
  phone = await openPhone(backend)
  records = new DictationRecords(phone.outboxes, phone.supabase, phone.clock)
})

const write = (sentence: string, mistakePositions: readonly number[] = [], id = 'article_a1_3') =>
  records.add({
    sentence: { id, sentence, sourceType: 'article', sourceId: 'a1', userSentenceBookId: 'folder' },
    mistakePositions: new Set(mistakePositions),
    practiceSeconds: 6,
    runId: 'run',
  })
const kept = async (table: string, order: string) =>
  (await (await phone.supabase.client).from(table).select().order(order)).data
const keptRecords = () => kept('sentence_dictation_records', 'sentence_id')

test('a written sentence reaches the backend once with its mistakes, also when the answer got lost', async () => {
  const user_id = await phone.signIn()
  await write('Well, I never.', [0, 2, 9, 4])
  vi.spyOn(phone.databases.waitingDB.itemTable, 'remove').mockRejectedValueOnce(new Error('The app is gone'))
  expect(await records.send()).toBe(false)
  expect(await records.send()).toBe(true)
  const [record, ...others] = (await keptRecords()) ?? []
  expect(others).toEqual([])
  expect(record).toMatchObject({
    user_id,
    sentence_id: 'article_a1_3',
    article_id: 'a1',
    collection_id: 'folder',
    session_id: 'run',
    duration_ms: 6000,
    total_words: 3,
    correct_words: 1,
    accuracy: expect.closeTo(100 / 3),
  })
  expect(Date.parse(record.completed_at) - Date.parse(record.started_at)).toBe(6000)
  expect(await kept('sentence_dictation_word_mistakes', 'position')).toMatchObject([
    { record_id: record.id, position: 0, word: 'well', expected_word: 'Well,' },
    { record_id: record.id, position: 2, word: 'never', expected_word: 'never.' },
  ])
  // A hosted project refuses a key without its learner; only the way through this backend adds it.
  for (const table of ['sentence_dictation_records', 'sentence_dictation_word_mistakes'])
    expect(backend.received(`POST /data/rest/v1/${table}`)[0]?.query.on_conflict).toMatch(/^user_id,/)
})

test('what is written without a network waits for its learner, and a damaged one costs only itself', async () => {
  await write('First.', [], 'first') // before the device has an account
  const anna = await phone.signIn('a writer')
  phone.device.network = 'none'
  await write('Second.', [], 'second')
  expect(await records.send()).toBe(false)
  phone.device.network = 'wifi'
  phone.preferences.setJson('sentence_dictation_records_queue', [{ record: { id: 'damaged' } }])
  await phone.signIn('another writer')
  await write('Mine.', [], 'mine')
  await records.send()
  expect(await keptRecords()).toMatchObject([{ sentence_id: 'mine' }])
  await phone.signIn('a writer')
  expect(await records.send()).toBe(true)
  expect(await keptRecords()).toMatchObject([
    { user_id: anna, sentence_id: 'first' },
    { user_id: anna, sentence_id: 'second' },
  ])
})

test('what an older app has left is sent, too, and its times are those of the phone', async () => {
  const user_id = await phone.signIn()
  const record = {
    id: crypto.randomUUID(),
    client_record_id: 'sdr_old',
    user_id,
    sentence_id: 'old',
    started_at: '2027-01-05T09:00:00.000',
    completed_at: '2027-01-05T09:00:30.000123',
    duration_ms: 30_000,
    total_words: 2,
    correct_words: 2,
    accuracy: 100,
  }
  phone.preferences.setJson('sentence_dictation_records_queue', [{ record, mistakes: [] }])
  expect(await records.send()).toBe(true)
  const [{ started_at, completed_at }] = (await keptRecords()) ?? []
  const inChina = (time: string) => Date.parse(`2027-01-05T${time}+08:00`)
  expect([started_at, completed_at].map(Date.parse)).toEqual([inChina('09:00:00'), inChina('09:00:30')])
})

test('the result counts words with letters, each sentence once and each missed word once', () => {
  const run = new DictationRun()
  expect(run.result).toMatchObject({ totalWords: 0, accuracy: 0 })
  run.count(0, 'Wait - what?', new Set([5, 8]), 60)
  run.count(0, 'Wait - what?', new Set([0]), 60)
  run.count(1, 'What, you too? 中文', new Set([0]), 59)
  run.count(2, '“Café.”', new Set([1]), 0)
  expect(run.result).toEqual({
    studyMinutes: 1,
    completedSentences: 3,
    totalWords: 6,
    accuracy: 50,
    mistakeWords: ['what', 'café'],
  })
})
