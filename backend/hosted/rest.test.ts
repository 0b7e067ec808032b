import { randomUUID } from 'node:crypto'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startBackend } from '../server'
import { connect } from './connect'

const backend = await startBackend()
const { client } = await connect(backend)
afterAll(() => backend.close())

const at = (day: number) => `2027-01-0${day}T08:00:00.123456+00:00`

beforeAll(async () => {
  const { error } = await client.from('user_word_learning_status').insert([
    { word: 'a', familiarity_level: 1, next_review_at: at(3) },
    { word: 'b', familiarity_level: 2, next_review_at: null },
    { word: 'c, d', familiarity_level: 3, next_review_at: at(1) },
    { word: "e'; drop", familiarity_level: 4, next_review_at: at(2) },
    { word: '5" wide', familiarity_level: 5, next_review_at: at(2) },
  ])
  expect(error).toBeNull()
})

const words = () => client.from('user_word_learning_status').select('word').order('word')

test.each<[string, (query: ReturnType<typeof words>) => PromiseLike<{ data: unknown }>, string[]]>([
  ['compares and limits', (query) => query.gt('familiarity_level', 1).lte('familiarity_level', 3).limit(1), ['b']],
  ['finds texts with commas and quotes', (query) => query.in('word', ['c, d', "e'; drop"]), ['c, d', "e'; drop"]],
  ['takes a quotation mark inside a text as it is', (query) => query.in('word', ['5" wide', 'b']), ['5" wide', 'b']],
  ['finds nothing among nothing', (query) => query.in('word', []), []],
  ['tells a missing value', (query) => query.is('next_review_at', null), ['b']],
  ['turns a condition round', (query) => query.not('next_review_at', 'is', null).lt('next_review_at', at(2)), ['c, d']],
  [
    'takes one of several',
    (query) => query.or('word.eq.a,and(familiarity_level.gt.2,word.in.("c, d",b))'),
    ['a', 'c, d'],
  ],
  ['gives a page', (query) => query.range(1, 2), ['a', 'b']],
])('%s', async (_, ask, found) => {
  expect((await ask(words())).data).toEqual(found.map((word) => ({ word })))
})

test('puts missing values where they are asked for, and keeps microseconds', async () => {
  const { data } = await client
    .from('user_word_learning_status')
    .select('next_review_at, easiness_factor')
    .order('next_review_at', { ascending: false, nullsFirst: true })
    .limit(2)
  expect(data).toEqual([
    { next_review_at: null, easiness_factor: 2.5 },
    { next_review_at: at(3), easiness_factor: 2.5 },
  ])
})

test('an upsert changes or keeps what exists, an update what it finds', async () => {
  const settings = () => client.from('user_settings')
  const write = async (study: number, options: object) =>
    (
      await settings()
        .upsert({ study_settings: { study } }, { onConflict: 'user_id', ...options })
        .select()
    ).data?.length
  const read = async () => (await settings().select('study_settings, typing_settings').single()).data
  expect(await write(1, {})).toBe(1)
  expect(await write(2, {})).toBe(1)
  expect(await write(3, { ignoreDuplicates: true })).toBe(0)
  expect(await read()).toEqual({ study_settings: { study: 2 }, typing_settings: null })
  await settings()
    .update({ typing_settings: [null, 'x'] })
    .not('user_id', 'is', null)
  expect(await read()).toEqual({ study_settings: { study: 2 }, typing_settings: [null, 'x'] })
})

test('says what is wrong as the real service does', async () => {
  const book = { glossary_book_id: 'x', type: 'user' }
  await client.from('user_glossary_books').insert(book)
  const failures = await Promise.all([
    client.from('user_glossary_books').insert(book),
    client.from('user_glossary_books').insert({ ...book, type: 'other' }),
    client.from('user_glossary_books').select().eq('id', randomUUID()).single(),
    client.from('user_glossary_books').select('nothing'),
    client.from('nothing').select(),
    client.rpc('nothing', { a: 1 }),
    client.from('user_glossary_books').delete(),
    client.from('user_word_learning_completion_log').insert({ status: 'DONE' }),
  ])
  expect(failures.map(({ status, error }) => `${status} ${error?.code}`)).toEqual([
    '409 23505',
    '400 23514',
    '406 PGRST116',
    '400 42703',
    '404 42P01',
    '404 PGRST202',
    '400 21000',
    '403 42501',
  ])
})
