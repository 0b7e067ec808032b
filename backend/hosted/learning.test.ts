import { randomUUID } from 'node:crypto'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { type Backend, startBackend } from '../server'
import { connect } from './connect'

let backend: Backend
beforeEach(async () => {
  backend = await startBackend()
})
afterEach(() => backend.close())

test('two devices that began the same word offline end with one status, the newer progress', async () => {
  const { client } = await connect(backend)
  const status = (id: string, day: number, total_attempts: number) =>
    client
      .from('user_word_learning_status')
      .upsert({ id, word: 'apple', total_attempts, updated_at: `2026-01-0${day}T00:00:00Z` })
      .select('id, total_attempts')
  const [phone, tablet] = [randomUUID(), randomUUID()]
  expect((await status(phone, 2, 5)).data).toEqual([{ id: phone, total_attempts: 5 }])
  expect((await status(tablet, 1, 1)).data).toEqual([{ id: tablet, total_attempts: 5 }])
  expect((await status(phone, 3, 6)).data).toEqual([{ id: phone, total_attempts: 6 }])
  expect((await status(phone, 2, 7)).data).toEqual([{ id: phone, total_attempts: 6 }])
  expect((await client.from('user_word_learning_status').select('id')).data).toEqual([{ id: phone }])
})

test('a phone whose clock is a year ahead stands in the way of nothing that is learned afterwards', async () => {
  const { client } = await connect(backend)
  const nextYear = new Date(Date.now() + 365 * 24 * 60 * 60 * 1000).toISOString()
  const status = (fields: object) =>
    client.from('user_word_learning_status').upsert({ id: randomUUID(), word: 'apple', interval_days: 1, ...fields })
  await status({ total_attempts: 1, updated_at: nextYear, next_review_at: nextYear })
  const tomorrow = new Date(Date.now() + 3 * 24 * 60 * 60 * 1000).toISOString()
  const isSoon = client.from('user_word_learning_status').select('total_attempts').lt('next_review_at', tomorrow)
  expect((await isSoon).data).toEqual([{ total_attempts: 1 }])
  await status({ total_attempts: 2, updated_at: new Date().toISOString() })
  expect((await client.from('user_word_learning_status').select('total_attempts')).data).toEqual([
    { total_attempts: 2 },
  ])

  const answer = {
    word: 'apple',
    learning_result: 3,
    learning_type: 1,
    status_before: 'unseen',
    status_after: 'unseen',
  }
  const log = client.from('user_word_learning_log')
  await log.insert({ ...answer, response_time_ms: 1000, learning_at: nextYear })
  expect((await client.rpc('finish_current_learning_session')).data).toHaveLength(1)
  await client.rpc('start_new_learning_session')
  await log.insert({ ...answer, response_time_ms: 1000, learning_at: new Date().toISOString() })
  expect((await client.rpc('finish_current_learning_session')).data).toHaveLength(1)
})

test('typing records make the statistics of each day of the learner, and the list of mistakes', async () => {
  const { client, userId } = await connect(backend)
  const record = (word: string, practiced_at: string, error_count: number, wpm: number) => ({
    id: randomUUID(),
    user_id: userId,
    word,
    input_time_ms: 1000,
    error_count,
    wpm,
    accuracy: 100 - error_count,
    practiced_at,
  })
  const records = client.from('typing_practice_records')
  const add = (...rows: object[]) =>
    records.upsert(rows, { ignoreDuplicates: true }).setHeader('Timezone', 'Asia/Shanghai')
  const first = [record('apple', '2027-01-01T15:30:00Z', 2, 30), record('pear', '2027-01-01T16:30:00Z', 0, 10)]
  expect((await add(...first)).error).toBeNull()
  expect((await add(...first, record('apple', '2027-01-02T09:00:00+08:00', 1, 20))).error).toBeNull()

  const columns = 'practice_date, words_practiced, total_errors, avg_wpm, avg_accuracy'
  expect((await client.from('typing_daily_statistics').select(columns).order('practice_date')).data).toEqual([
    { practice_date: '2027-01-01', words_practiced: 1, total_errors: 2, avg_wpm: 30, avg_accuracy: 98 },
    { practice_date: '2027-01-02', words_practiced: 2, total_errors: 1, avg_wpm: 15, avg_accuracy: 99.5 },
  ])
  const mistakes = () => client.from('typing_word_mistakes').select('word, total_practices, total_errors').order('word')
  const pear = { word: 'pear', total_practices: 1, total_errors: 0 }
  expect((await mistakes()).data).toEqual([{ word: 'apple', total_practices: 2, total_errors: 3 }, pear])
  await client.from('typing_word_mistakes').delete().eq('word', 'apple')
  await records.insert(record('apple', '2027-01-03T00:00:00Z', 1, 20))
  expect((await mistakes()).data).toEqual([{ word: 'apple', total_practices: 1, total_errors: 1 }, pear])

  const other = await connect(backend)
  const forged = await other.client.from('typing_practice_records').insert(record('plum', '2027-01-03T00:00:00Z', 1, 1))
  expect(forged).toMatchObject({ status: 403, error: { code: '42501' } })
})

test('every answer finds its session, also across midnight, from a second phone, and reported late', async () => {
  const { client } = await connect(backend)
  const answer = async (word: string, learning_at: string, response_time_ms: number | null = 1000) => {
    const fields = { learning_result: 3, learning_type: 1, status_before: 'unseen', status_after: 'unseen' }
    const { error } = await client
      .from('user_word_learning_log')
      .insert({ ...fields, word, learning_at: `2026-01-${learning_at}Z`, response_time_ms })
    expect(error).toBeNull()
  }
  /** The words of the session that is closed by it. */
  const finish = async (parameters = {}) => {
    const { data } = await client.rpc('finish_current_learning_session', parameters)
    return data.flatMap(({ content }: { content: string }) =>
      JSON.parse(content).map(({ word }: { word: string }) => word),
    )
  }
  await answer('ant', '01T23:58:00')
  await answer('bee', '02T00:04:00')
  expect(await finish()).toEqual(['ant', 'bee'])
  await answer('ant', '02T08:00:00', null) // to be learned anew
  expect(await finish()).toEqual([])

  await answer('cat', '02T20:00:00')
  await answer('dog', '02T19:00:00')
  await answer('eel', '03T09:00:00')
  expect(await finish({ finished_at: '2026-01-02T20:01:00Z' })).toEqual(['dog', 'cat'])
  expect(await finish()).toEqual(['eel'])

  await answer('fox', '03T08:00:00') // from a phone that was offline
  await answer('fox', '03T10:00:00') // from one that doesn't know yet that the day is finished
  expect(await finish()).toEqual([])
  const { data } = await client
    .from('user_word_learning_completion_log')
    .select('learning_duration')
    .order('start_time')
  expect(data?.at(-1)).toEqual({ learning_duration: 3000 })

  // In a tunnel, an evening is finished past midnight, and the new day begins at once.
  for (const [word, time] of [
    ['gnu', '05T23:58:00'],
    ['hen', '06T00:04:00'],
    ['jay', '06T00:07:00'],
  ] as const)
    await answer(word, time)
  expect(await finish({ finished_at: '2026-01-06T00:05:00Z' })).toEqual(['gnu', 'hen'])
  expect(await finish()).toEqual(['jay'])
})

test('time counts also on days whose words were not finished', async () => {
  const { client } = await connect(backend)
  const answer = async (daysAgo: number) => {
    const learning_at = new Date(Date.now() - daysAgo * 24 * 60 * 60 * 1000).toISOString()
    const fields = {
      word: 'ant',
      learning_result: 3,
      learning_type: 1,
      status_before: 'unseen',
      status_after: 'unseen',
    }
    await client.from('user_word_learning_log').insert({ ...fields, learning_at, response_time_ms: 20_000 })
  }
  const total = async () => (await client.from('view_user_learning_summary').select().single()).data
  for (const daysAgo of [3, 2, 2, 0]) await answer(daysAgo)
  expect(await total()).toMatchObject({ total_learning_seconds: 60, total_learning_days: 3, total_checkin_days: 0 })
  await client.rpc('finish_current_learning_session')
  expect(await total()).toMatchObject({ total_learning_seconds: 80, total_learning_days: 3, total_checkin_days: 1 })
})

test("sessions count for the learner's own day on which they began, wherever that was", async () => {
  const now = Date.now()
  const dayIn = (timeZone: string, daysAgo = 0) =>
    new Date(now - daysAgo * 24 * 60 * 60 * 1000).toLocaleDateString('sv', { timeZone })
  const days = [4, 2, 1, 0].map((daysAgo) => dayIn('Asia/Shanghai', daysAgo))
  const learner = await backend.seed({
    statuses: { apple: 'done', pear: 'familiar', plum: 'reviewing' },
    rows: {
      user_word_learning_completion_log: days.map((day) => ({ status: 'DONE', day, learning_duration: 90_500 })),
    },
  })
  const { client, userId } = await connect(backend)
  expect(userId).toBe(learner.userId)
  const summary = await client
    .from('view_user_learning_summary')
    .select()
    .setHeader('Timezone', 'Asia/Shanghai')
    .single()
  expect(summary.data).toMatchObject({
    user_id: userId,
    total_learning_seconds: 362,
    today_learning_seconds: 90,
    mastered_words_count: 2,
    consecutive_checkin_days: 3,
    total_checkin_days: 4,
    last_checkin_date: days.at(-1),
    checkin_calendar: JSON.stringify(days).replaceAll(',', ', '),
  })

  const openedIn = async (zone: string) => {
    const book_id = randomUUID()
    await client.rpc('start_new_learning_session', { book_id }).setHeader('Timezone', zone)
    const sessions = client.from('user_word_learning_completion_log').select('day')
    return (await sessions.eq('user_glossary_book_id', book_id).single()).data?.day
  }
  for (const zone of ['Pacific/Kiritimati', 'Pacific/Niue']) expect(await openedIn(zone)).toBe(dayIn(zone))
  expect(await openedIn('nowhere')).toBe(dayIn('UTC'))
})
