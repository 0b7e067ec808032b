/*
 * Puts words and books into a store and reads them back, to check how queries are answered and how
 * an answer of the backend is merged with what is here. Records go in through `change` as the
 * learner's own, or through `replace` as rows in the backend's form. Each test gets databases
 * opened anew, and the helpers look up `store` when they are called, so they work on the current
 * one.
 */
import { beforeEach, expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { openTestDatabases } from '#/data/databases/testing'
import type { Change } from '#/data/synced/Change'
import { GlossaryBookCategory } from '#/data/synced/models/GlossaryBookCategory'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import type { Query } from '#/data/synced/Query'
import type { SyncedDB } from './SyncedDB'

const clock = new FakeClock()
let store: SyncedDB

beforeEach(async () => {
  store = (await openTestDatabases()).databases.syncedDB
})

const wordsOf = async (query: Query = {}) => (await store.read('UserGlossaryBookWord', query)).map(({ word }) => word)
/**
 * The id follows from the word, so two calls with the same word mean the same row. That is how a
 * saved word, a pending change and a row of the answer meet below.
 */
const makeWord = (word: string, createdAt?: string) =>
  UserGlossaryBookWord.create({ id: `id-${word}`, userId: 'anna', userGlossaryBookId: 'b1', word, createdAt }, clock)
const save = (...words: ReturnType<typeof makeWord>[]) => store.change({ model: 'UserGlossaryBookWord', saved: words })
const rowsOf = (...words: ReturnType<typeof makeWord>[]) => words.map((word) => UserGlossaryBookWord.toRemoteRow(word))

// Without `orderBy` the words come in the order in which they were saved. Capitals sort before
// small letters, hence 'Zucchini' before 'apple'. The text with the quote has to be compared as a
// value: it matches no word.
test.each<[Query, string[]]>([
  [{}, ['pear', 'fig', 'apple', 'Zucchini']],
  [{ where: { word: 'fig' } }, ['fig']],
  [{ where: { word: ['apple', 'pear', "' OR 1"] } }, ['pear', 'apple']],
  [{ where: { userId: 'anna', userGlossaryBookId: 'b2' } }, []],
  [{ where: { createdAt: { gte: '2027-01-02T00:00:00Z', lt: '2027-01-04T00:00:00Z' } } }, ['fig', 'apple']],
  [{ where: { createdAt: { gt: '2027-01-02T00:00:00.000Z' } }, orderBy: { createdAt: 'desc' } }, ['Zucchini', 'fig']],
  [{ orderBy: { word: 'asc' }, limit: 2 }, ['Zucchini', 'apple']],
])('answers %j', async (query, expected) => {
  // The times are spelled in different ways but have to compare as moments. As plain text, the
  // time of 'apple' would sort before the same moment ending in Z, since "+" comes before "Z", and
  // `gte` would miss it.
  await save(
    makeWord('pear', '2027-01-01T00:00:00.000Z'),
    makeWord('fig', '2027-01-03T00:00:00.123456+00:00'), // the backend writes its times like this
    makeWord('apple', '2027-01-02T00:00:00+00:00'),
    makeWord('Zucchini', '2027-01-04T00:00:00Z'),
  )
  expect(await wordsOf(query)).toEqual(expected)
})

test('finds what has no value, and refuses a field that there is none', async () => {
  await store.replace(
    'GlossaryBookCategory',
    {},
    [
      { id: 1, name: 'Exams', lang: 'all' },
      { id: 2, name: 'CET-4', lang: 'all', parent_id: 1 },
    ],
    [],
  )
  const top = { id: 1, name: 'Exams', lang: 'all', parentId: null, sort: null }
  expect(await store.read(GlossaryBookCategory.name, { where: { parentId: null } })).toEqual([top])
  // `read` builds its SQL before it returns a promise, so the refusal is thrown at once and not as
  // a rejection.
  expect(() => store.read('GlossaryBookCategory', { where: { 'id = 1 OR 1': 2 } })).toThrow('has no field')
})

test("the backend's answer replaces what was here, except for what it didn't know yet", async () => {
  await save(makeWord('kept'), makeWord('gone'), makeWord('just added'), makeWord('just removed'))
  await store.change({ model: 'UserGlossaryBookWord', removed: { id: 'id-just removed' } })
  // These are still unknown to the backend: 'just added' must stay though the answer lacks it, and
  // 'just removed' must not return though the answer has it. The change of another model must not
  // protect any word.
  const changes: Change[] = [
    { model: 'UserGlossaryBookWord', saved: [makeWord('just added')] },
    { model: 'UserGlossaryBookWord', removed: { id: 'id-just removed' } },
    { model: 'UserSentenceBook', removed: {} },
  ]
  // The last row can't become a record; it is left out, and the others are still written.
  const answer = [...rowsOf(makeWord('new'), makeWord('just removed'), makeWord('kept')), { id: 'damaged' }]
  await store.replace('UserGlossaryBookWord', { where: { userGlossaryBookId: 'b1' } }, answer, changes)
  expect(await wordsOf()).toEqual(['kept', 'just added', 'new'])

  // One row reaches the limit of 1, so there may be more, and nothing is deleted: 3 + 1 = 4.
  // Below, no row is fewer than 1, so 'kept' is really gone.
  await store.replace('UserGlossaryBookWord', { limit: 1 }, rowsOf(makeWord('one of many')), [])
  expect(await wordsOf()).toHaveLength(4)
  await store.replace('UserGlossaryBookWord', { where: { word: 'kept' }, limit: 1 }, [], [])
  expect(await wordsOf()).toEqual(['just added', 'new', 'one of many'])
})

test('keeps what only this device knows of a book', async () => {
  const book = UserGlossaryBook.create(
    { userId: 'anna', name: 'CET-4', glossaryBookId: 'b1', isDefault: false, type: 'system', filePath: 'words.json' },
    clock,
  )
  await store.change({ model: 'UserGlossaryBook', saved: [book] })
  // For a row that is here already, only the columns that the backend has are written: `isDefault`
  // changes, and the others keep their values.
  const row = { ...UserGlossaryBook.toRemoteRow(book), is_default: true }
  await store.replace('UserGlossaryBook', {}, [row], [])
  expect(await store.read('UserGlossaryBook', {})).toEqual([{ ...book, isDefault: true }])
})
