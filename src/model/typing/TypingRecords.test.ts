import { afterAll, beforeEach, expect, test } from 'vitest'
import { startBackend } from '#/../backend/server'
import { openPhone, type Phone } from '#/data/synced/testing'
import { FakePreferences } from '#/platform/Preferences'
import { TypingRecords } from './TypingRecords'
import { TypingStatistics } from './TypingStatistics'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
let preferences: FakePreferences
let records: TypingRecords
beforeEach(async () => {
  phone = await openPhone(backend)
  preferences = new FakePreferences()
  records = new TypingRecords(preferences, phone.supabase, phone.clock)
})

const practise = (word: string) =>
  records.add({ wordIndex: 0, word, errorCount: 1, hintUsed: false }, new TypingStatistics(0, 6, 10, 9))
const waiting = () =>
  (preferences.getJson('typing_records_queue') as { word: string }[] | undefined)?.map(({ word }) => word)
async function kept() {
  const { data } = await (await phone.supabase.client).from('typing_practice_records').select().order('word')
  return data
}

test('a finished word reaches the backend once, also when the answer got lost', async () => {
  const userId = await phone.signIn()
  practise('cat')
  const queue = preferences.get('typing_records_queue') ?? ''
  await records.send()
  expect(waiting()).toBeUndefined()
  preferences.set('typing_records_queue', queue)
  practise('dog')
  await Promise.all([records.send(), records.send()])
  expect(waiting()).toBeUndefined()
  expect(await kept()).toMatchObject([
    { user_id: userId, word: 'cat', input_time_ms: 6000, error_count: 1, wpm: 18, accuracy: 90 },
    { word: 'dog', user_glossary_book_id: null },
  ])
})

test('what is typed without a network waits, and so does what belongs to another learner', async () => {
  practise('first') // before the device has an account
  await phone.signIn('a typist')
  practise('anna')
  phone.device.network = 'none'
  await records.send()
  expect(waiting()).toEqual(['first', 'anna'])
  phone.device.network = 'wifi'
  await phone.signIn('another typist')
  practise('ben')
  await records.send()
  expect(waiting()).toEqual(['first', 'anna'])
  expect(await kept()).toMatchObject([{ word: 'ben' }])
})

test('what is typed before there is an account goes with the first one', async () => {
  practise('first')
  await records.send()
  expect(waiting()).toEqual(['first'])
  const userId = await phone.signIn()
  await records.send()
  expect(waiting()).toBeUndefined()
  expect(await kept()).toMatchObject([{ user_id: userId, word: 'first' }])
})

test('an unreadable word and one that the backend refuses cost only themselves', async () => {
  await phone.signIn()
  practise('cat')
  practise('dog')
  const [cat, dog] = preferences.getJson('typing_records_queue') as object[]
  preferences.setJson('typing_records_queue', [{ word: 'damaged' }, { ...cat, user_glossary_book_id: 'no id' }, dog])
  await records.send()
  expect(waiting()).toBeUndefined()
  expect(await kept()).toMatchObject([{ word: 'dog' }])
})
