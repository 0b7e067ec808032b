import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { forbidden } from '#/../backend/TestControl'
import { FakeClock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import { UserGlossaryBookWord } from '#/data/synced/models/UserGlossaryBookWord'
import { openPhone, type Phone } from '#/data/synced/testing'
import { FakePreferences } from '#/platform/Preferences'
import { GlossaryProvider } from './GlossaryProvider'
import type { SystemBookWords } from './SystemBookWords'
import { UserGlossaryBookRepository } from './UserGlossaryBookRepository'
import { WordCollections } from './WordCollections'
import { WordImports } from './WordImports'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
let userId: string
beforeEach(async () => {
  phone = await openPhone(backend)
  userId = await phone.signIn()
})

const catalogue = { getGlossaryBookById: async () => undefined }
const systemWords = { getWordsFromSystemGlossaryBook: async () => [] } as unknown as SystemBookWords

/** The word books of an app on this phone. */
function open({ repository } = phone) {
  const learner = new ValueStore('anna')
  const clock = new FakeClock()
  const ownBooks = new UserGlossaryBookRepository(repository, catalogue, systemWords, clock)
  const books = new WordCollections(ownBooks, new FakePreferences(), learner)
  const glossary = new GlossaryProvider(ownBooks, books, learner)
  return { glossary, books, ownBooks, clock, learner }
}

/** On another phone of the same learner. */
async function openOther() {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const app = open(other)
  await app.glossary.refreshData()
  return app
}

const listed = ({ state }: GlossaryProvider) => state.items.map(({ word }) => word)

test('a collected word shows once it is on the phone, whatever the backend says, and then on all others', async () => {
  const { glossary, clock } = open()
  await glossary.refreshData()
  const repair = backend.behave('POST /data/rest/v1/user_glossary_book_words', { delayMs: Number.POSITIVE_INFINITY })
  void glossary.addItem('pear')
  await clock.advance(1000)
  void glossary.addItem('Apple,')
  await vi.waitFor(() => expect(listed(glossary)).toEqual(['Apple', 'pear']))
  const restarted = open().glossary
  void restarted.refreshData()
  await vi.waitFor(() => expect(listed(restarted)).toEqual(['Apple', 'pear']))
  void glossary.removeItem('pear')
  await vi.waitFor(() => expect(listed(glossary)).toEqual(['Apple']))
  repair()
  await phone.clock.advance(10_000)
  await phone.clock.advance(10_000)
  expect(await phone.repository.waitForPendingWrites()).toBe(true)
  expect(listed((await openOther()).glossary)).toEqual(['Apple'])

  await glossary.updateItem('APPLE')
  expect(listed(glossary)).toEqual([])
  expect(listed((await openOther()).glossary)).toEqual([])
})

test('two words that differ only by an apostrophe are two words', async () => {
  const { glossary } = open()
  await glossary.refreshData()
  await glossary.addItems(['well', 'we’ll', 'well-known', 'café'])
  await glossary.removeItem('well')
  expect(listed(glossary).toSorted()).toEqual(['café', "we'll", 'well-known'])
})

test('a word that another phone has collected is listed once, whoever has fetched it', async () => {
  const { glossary, ownBooks, books } = open()
  await glossary.refreshData()
  const other = (await openOther()).glossary
  await other.addItem('Apple')
  const book = books.state.current
  if (!book) throw new Error('There is no collection')
  await ownBooks.fetchUserGlossaryBookWords(book) // for the lesson of the day, say
  await vi.waitFor(() => expect(listed(glossary)).toEqual(['Apple']))

  await other.addItem('pear')
  await phone.repository.get(UserGlossaryBookWord, {}, { policy: 'awaitRemote' })
  expect(glossary.isExist('pear')).toBe(false)
  expect(await glossary.addItem('pear')).toBe(true)
  expect(listed(glossary)).toHaveLength(2)
})

test('a typed list says what became of each entry', async () => {
  const { glossary, clock } = open()
  await glossary.refreshData()
  const list = ['Apple', 'apple ', '!?', 'Hello, world!', 'banana']
  expect(await glossary.addItems(list)).toEqual({ addedCount: 3, existingCount: 0, duplicateCount: 1, failedCount: 0 })
  await clock.advance(1000)
  expect(await glossary.addItems(['pear', ...list])).toMatchObject({
    addedCount: 1,
    existingCount: 3,
    duplicateCount: 1,
  })
  const shown = listed(glossary)
  expect(shown).toEqual(['pear', 'banana', 'Hello, world', 'Apple'])
  await glossary.refreshData()
  expect(listed(glossary)).toEqual(shown)
})

test('a typed list is added although the app ended before the phone had it', async () => {
  const { ownBooks, glossary, clock } = open()
  const travel = await ownBooks.createBook('Travel')
  const importWith = (glossary: Pick<GlossaryProvider, 'choose' | 'addItems'>) =>
    new WordImports(phone.outboxes, glossary, { state: { id: 'anna', owner: 'anna', supabaseUserId: userId } })
  const list = Array.from({ length: 150 }, (_, index) => `word${index}`)
  const ending = { choose: async () => true, addItems: () => new Promise<never>(() => {}) }
  void importWith(ending).add(list, travel?.id ?? '')

  const imports = importWith(glossary)
  expect(await imports.send()).toBe(true)
  expect(glossary.state.bookId).not.toBe(travel?.id)
  await clock.advance(1000)
  expect(await imports.add(['word1', 'ticket'], travel?.id ?? '')).toMatchObject({ addedCount: 1, existingCount: 1 })
  await glossary.refreshData()
  expect(listed(glossary)).toEqual([...list, 'ticket'])

  // Another list waits while its collection is deleted: the default one takes its place.
  void importWith(ending).add(['lamp'], travel?.id ?? '')
  await glossary.deleteBook(travel?.id ?? '')
  expect(await imports.send()).toBe(true)
  await glossary.refreshData()
  expect(listed(glossary)).toEqual(['lamp'])
})

test('words that are added in a tunnel to a collection that this phone has never read are listed', async () => {
  const { ownBooks } = await openOther()
  const travel = await ownBooks.createBook('Travel')
  const { glossary, books } = open()
  await books.load({ forceRefresh: true })
  phone.device.network = 'none'
  await glossary.choose(travel?.id ?? '')
  await glossary.addItems(['ticket'])
  expect([glossary.state.status, glossary.state.bookId, ...listed(glossary)]).toEqual(['ready', travel?.id, 'ticket'])
})

test('a collection that is chosen while the former one is still looked for stays the chosen one', async () => {
  const { glossary, books, ownBooks } = open()
  await glossary.refreshData()
  const travel = await ownBooks.createBook('Travel')
  const find = ownBooks.getChosenBook.bind(ownBooks)
  let arrive = () => {}
  const network = new Promise<void>((done) => {
    arrive = done
  })
  vi.spyOn(ownBooks, 'getChosenBook').mockImplementationOnce(async (id) => {
    await network
    return find(id)
  })
  const refreshed = glossary.refreshData()
  await vi.waitFor(() => expect(ownBooks.getChosenBook).toHaveBeenCalled())
  await glossary.choose(travel?.id ?? '')
  arrive()
  await refreshed
  await vi.waitFor(() => expect(glossary.state).toMatchObject({ status: 'ready', bookId: travel?.id }))
  expect(books.state.current?.id).toBe(travel?.id)
})

describe('when the backend refuses a change', () => {
  test('a collected word goes, and a removed one comes back to its place', async () => {
    const { glossary } = open()
    await glossary.refreshData()
    await glossary.addItems(['one', 'two', 'three'])
    const repair = backend.behave('/data/rest/v1/user_glossary_book_words', forbidden)
    expect(await glossary.addItem('four')).toBe(false)
    expect(await glossary.addItems(['five'])).toMatchObject({ addedCount: 0, failedCount: 1 })
    expect(await glossary.removeWords(['two', 'one'])).toBe(2)
    repair()
    expect(listed(glossary)).toEqual(['three', 'two', 'one'])
  })

  test('a collection that stays keeps its words', async () => {
    const { ownBooks } = open()
    const travel = await ownBooks.createBook('Travel')
    if (!travel) throw new Error('There is no collection')
    await ownBooks.addWordsToGlossaryBook(travel, ['ticket'])
    const repair = backend.behave('DELETE /data/rest/v1/user_glossary_books', forbidden)
    expect(await ownBooks.deleteBook(travel.id)).toBe(false)
    repair()
    await ownBooks.fetchUserGlossaryBookWords(travel)
    expect(await ownBooks.getWords(travel)).toMatchObject([{ word: 'ticket' }])
  })
})

test('a word is collected in a tunnel, into a collection that was empty', async () => {
  const first = open()
  await first.glossary.refreshData()
  phone.device.network = 'none'
  const { glossary } = open()
  await glossary.refreshData()
  expect(await glossary.addItem('apple')).toBe(true)
  const restarted = open().glossary
  await restarted.refreshData()
  expect(listed(restarted)).toEqual(['apple'])
  phone.device.network = 'wifi'
  await phone.repository.waitForPendingWrites()
  expect(listed((await openOther()).glossary)).toEqual(['apple'])
})

test('words move to another collection as they are written', async () => {
  const { glossary, books } = open()
  await glossary.refreshData()
  await glossary.addItems(['Paris', 'ticket', 'bread'])
  const travel = await books.create('Travel')
  expect(await glossary.moveWordsToBook(['paris', 'ticket'], travel?.id ?? '')).toBe(0)
  expect(listed(glossary)).toEqual(['bread'])
  expect(await glossary.moveWordsToBook(['bread'], books.state.current?.id ?? '')).toBe(1)
  await glossary.choose(travel?.id ?? '')
  expect([glossary.state.status, listed(glossary)]).toEqual(['loading', []]) // a player must not take the former ones
  await vi.waitFor(() => expect(listed(glossary).toSorted()).toEqual(['Paris', 'ticket']))

  await glossary.deleteBook(travel?.id ?? '')
  expect([books.state.current?.isDefault, listed(glossary)]).toEqual([true, ['bread']])
  expect((await openOther()).books.state.current?.id).toBe(books.state.current?.id)
})

test('on a slow network, words go into the collection that was in use when they got their stars', async () => {
  const { glossary, books } = open()
  await glossary.refreshData()
  const travel = await books.create('Travel')
  let letGo = () => {}
  const isFree = new Promise<void>((resolve) => {
    letGo = resolve
  })
  const answer = () => isFree.then(() => new Response(null, { status: 201 }))
  backend.behave('POST /data/rest/v1/user_glossary_book_words', { answer, times: 1 })
  const adding = [glossary.addItem('apple'), glossary.addItem('bread')]
  const switching = glossary.choose(travel?.id ?? '')
  await vi.waitFor(() => expect(books.state.current?.name).toBe('Travel'))
  letGo()
  await Promise.all([...adding, switching])
  await vi.waitFor(() => expect(listed(glossary)).toEqual([]))
})

test('who has deleted the collection on another phone can go on collecting on this one', async () => {
  const { glossary, books } = open()
  const travel = await books.create('Travel')
  await glossary.choose(travel?.id ?? '')
  const other = await openOther()
  expect(await other.glossary.deleteBook(travel?.id ?? '')).toBe(true)
  await other.books.create('Food')

  expect(await glossary.addItem('apple')).toBe(false)
  expect(await glossary.addItem('apple')).toBe(true)
  expect(books.state.current?.isDefault).toBe(true)
  expect(books.state.books.map(({ name }) => name)).toEqual(['My Vocabulary', 'Food'])
})

test('the default collection is made once, and never while nobody knows whether there is one', async () => {
  const { ownBooks } = open()
  phone.device.network = 'none'
  expect(await ownBooks.getOrCreateDefaultBook()).toBeUndefined()
  phone.device.network = 'wifi'
  const [one, other] = await Promise.all([ownBooks.getOrCreateDefaultBook(), ownBooks.getOrCreateDefaultBook()])
  expect(one).toMatchObject({ name: 'My Vocabulary', isDefault: true, userId })
  expect(other).toBe(one)
  expect(await ownBooks.deleteBook(one?.id ?? '')).toBe(false)
})

test('who signs in next sees nothing of the books of the learner before', async () => {
  const { glossary, books, learner } = open()
  await glossary.refreshData()
  await glossary.addItem('apple')
  await books.load()
  await phone.signIn(crypto.randomUUID())
  learner.value = 'ben'
  expect([books.state, listed(glossary)]).toEqual([{ books: [], current: undefined, showAll: false }, []])
  await glossary.refreshData()
  expect(books.state.current?.userId).toBe(phone.repository.userId)
})

test('two new phones of a learner make the same default collection', async () => {
  const other = await openPhone(backend)
  await other.signIn(phone.deviceId)
  const phones = [open(), open(other)]
  const [one, two] = await Promise.all(phones.map(({ ownBooks }) => ownBooks.getOrCreateDefaultBook()))
  expect([one?.isDefault, two?.id]).toEqual([true, one?.id])
})
