import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { openPhone, type Phone } from '#/data/synced/testing'
import { TypingRecords } from './TypingRecords'
import { TypingStatistics } from './TypingStatistics'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
let records: TypingRecords
beforeEach(async () => {
  phone = await openPhone(backend)
  records = new TypingRecords(phone.outboxes, phone.supabase, phone.clock)
})

const practise = (word: string) =>
  records.add({ wordIndex: 0, word, errorCount: 1, hintUsed: false }, new TypingStatistics(0, 6, 10, 9))
async function kept() {
  const { data } = await (await phone.supabase.client).from('typing_practice_records').select().order('word')
  return data
}

test('a finished word reaches the backend once, also when the answer got lost', async () => {
  const userId = await phone.signIn()
  await practise('cat')
  vi.spyOn(phone.databases.waitingDB.itemTable, 'remove').mockRejectedValueOnce(new Error('The app is gone'))
  await records.send()
  await practise('dog')
  await Promise.all([records.send(), records.send()])
  expect(await kept()).toMatchObject([
    { user_id: userId, word: 'cat', input_time_ms: 6000, error_count: 1, wpm: 18, accuracy: 90 },
    { word: 'dog', user_glossary_book_id: null },
  ])
})

test('what is typed without a network waits, and so does what belongs to another learner', async () => {
  await practise('first') // before the device has an account
  await records.send()
  const anna = await phone.signIn('a typist')
  await practise('second')
  phone.device.network = 'none'
  await records.send()
  phone.device.network = 'wifi'
  await phone.signIn('another typist')
  await practise('ben')
  await records.send()
  expect(await kept()).toMatchObject([{ word: 'ben' }])
  await phone.signIn('a typist')
  await records.send()
  expect(await kept()).toMatchObject([
    { user_id: anna, word: 'first' },
    { user_id: anna, word: 'second' },
  ])
})

test('sends what an older version has left, without the words that are unreadable or refused', async () => {
  const userId = await phone.signIn()
  const cat = {
    user_id: userId,
    word: 'cat',
    input_time_ms: 6000,
    wpm: 18,
    accuracy: 90,
    practiced_at: '2027-01-01T08:00:00',
  }
  phone.preferences.setJson('typing_records_queue', [
    { word: 'damaged' },
    { ...cat, id: crypto.randomUUID(), user_glossary_book_id: 'no id' },
    { ...cat, id: crypto.randomUUID(), word: 'dog' },
  ])
  await records.send()
  expect(phone.preferences.get('typing_records_queue')).toBeUndefined()
  expect(await kept()).toMatchObject([{ word: 'dog' }])
})
