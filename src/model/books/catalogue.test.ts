import { afterAll, expect, test } from 'vitest'
import { startBackend } from '#/../backend/server'
import { openTestDatabases } from '#/data/databases/testing'
import type { GlossaryBook } from '#/data/synced/models/GlossaryBook'
import { openPhone } from '#/data/synced/testing'
import { FakeFiles } from '#/platform/Files'
import { GlossaryBookRepository } from './GlossaryBookRepository'
import { GlossaryWordOptionsRepository, optionChoices } from './GlossaryWordOptionsRepository'
import { SystemBookWords } from './SystemBookWords'
import { UserGlossaryBookRepository } from './UserGlossaryBookRepository'

const backend = await startBackend()
afterAll(() => backend.close())

test('the catalogue shows the books for the learner’s language, by category and by what is looked for', async () => {
  const { repository, signIn } = await openPhone(backend)
  await signIn()
  const dictionary = { dbLanguage: 'zh_CN' }
  const books = new GlossaryBookRepository(repository, dictionary)
  expect(await books.getGlossaryBooks(0)).toEqual([])
  expect([await books.fetchGlossaryBookCategories(), await books.fetchGlossaryBooks()]).toEqual([true, true])
  expect(await books.getGlossaryBooks(0)).toHaveLength(34)
  const [first] = await books.getGlossaryCategories()
  const inFirst = await books.getGlossaryBooks(first?.id ?? 0)
  expect(inFirst.length).toBeGreaterThan(0)
  expect(inFirst.length).toBeLessThan(34)
  expect((await books.getGlossaryBooks(0, 'GET UP')).map(({ name }) => name)).toEqual(['短语动词'])
  dictionary.dbLanguage = 'ja'
  expect((await books.getGlossaryBooks(0))[0]?.lang).toBe('ja')
})

test('questions get their answers for the learner’s language', async () => {
  const { repository, signIn, device } = await openPhone(backend)
  await signIn()
  const options = new GlossaryWordOptionsRepository(repository, { dbLanguage: 'zh_CN' })
  expect(await options.fetchGlossaryWordOptionsByWords(['ticket', 'airport'])).toBe(true)
  device.network = 'none'
  const set = await options.getGlossaryWordOptions('ticket')
  const choices = set ? optionChoices(set) : []
  expect(choices.filter(({ correct }) => correct).map(({ word }) => word)).toEqual(['ticket'])
  expect(choices.length).toBeGreaterThan(2)
  expect(await options.fetchGlossaryWordOptionsByWords(['ticket'])).toBe(true)
  expect(await options.fetchGlossaryWordOptionsByWords(['ticket', 'bread'])).toBe(false)
})

test('corrected answers reach a phone that has the old ones, without anybody waiting for them', async () => {
  const { repository, signIn } = await openPhone(backend)
  await signIn()
  const options = new GlossaryWordOptionsRepository(repository, { dbLanguage: 'zh_CN' })
  await options.fetchGlossaryWordOptionsByWords(['ticket', 'airport'])
  const old = await options.getGlossaryWordOptions('ticket')
  const { id, word, lang } = old ?? {}
  const corrected = {
    id,
    word,
    lang,
    options: '[]',
    created_at: old?.createdAt,
    updated_at: '2099-01-01T00:00:00+00:00',
  }
  let answer = (_: Response) => {}
  const answered = new Promise<Response>((resolve) => {
    answer = resolve
  })
  const address = 'GET /data/rest/v1/view_glossary_word_options'
  backend.behave(address, { answer: () => answered, times: 1 })
  expect(await options.fetchGlossaryWordOptionsByWords(['ticket', 'airport'])).toBe(true)
  expect(await options.getGlossaryWordOptions('ticket')).toEqual(old)
  answer(Response.json([corrected]))
  await expect.poll(() => options.getGlossaryWordOptions('ticket')).toMatchObject({ options: '[]' })
  expect(await options.getGlossaryWordOptions('airport')).toBeDefined()
  expect(backend.received(address).at(-1)?.query).toMatchObject({ updated_at: expect.stringMatching(/^gt\./) })
})

const choice = (word: string, definition: string, correct = false) => ({ word, definition, correct })
test.each([
  ['with a right answer in other letters', [choice(' Cat', '猫', true), choice('dog', '狗')], 2],
  ['with two right answers', [choice('cat', '猫', true), choice('dog', '狗', true)], 0],
  ['with the right answer for another word', [choice('dog', '狗', true), choice('cat', '猫')], 0],
  ['without enough of them', [choice('cat', '猫', true), choice('dog', '**n.** / adj.')], 0],
  ['that are unreadable', [choice('cat', '猫', true), 'dog'], 0],
])('answers %s leave %i… to choose from', (_, options, count) => {
  const set = { id: '', word: 'cat', lang: 'all', options: JSON.stringify(options), createdAt: '', updatedAt: '' }
  expect(optionChoices(set)).toHaveLength(count)
})

test('the words of a book are fetched when they are missing, and stay when a new list is damaged', async () => {
  const { databases } = await openTestDatabases()
  const files = new FakeFiles()
  let isUpdated = true
  const downloads = { getFilePath: async (_: string, path: string) => ({ path, isUpdated }) }
  const table = databases.userDB.glossaryBookWordTable
  const words = new SystemBookWords(table, downloads, files)
  const book = { id: 'travel', filePath: '/travel.json', wordCount: 3 } as GlossaryBook
  const path = 'documents/glossary_books/'
  const fetchWith = async (text: string) => {
    files.read = async (asked) => {
      expect(asked).toContain(path)
      return new Blob([text])
    }
    return words.fetchSystemGlossaryBookWordsIfNeeded(book)
  }
  const list = async () => (await words.getWordsFromSystemGlossaryBook('travel')).map(({ word }) => word)

  expect(await fetchWith(JSON.stringify(JSON.stringify({ result: ['ticket', ' ', 42, 'Paris'] })))).toBe(true)
  expect(await list()).toEqual(['ticket', '42', 'Paris'])
  expect(await fetchWith('{"result": "gone"}')).toBe(false)
  isUpdated = false
  expect(await fetchWith('{"result": ["other"]}')).toBe(false)
  expect(await list()).toEqual(['ticket', '42', 'Paris'])
  expect(await words.hasWord('travel', 'paris')).toBe(true)
})

test('what the publisher changes in a book comes to those who learn it', async () => {
  const { repository, signIn, clock } = await openPhone(backend)
  await signIn()
  const { databases } = await openTestDatabases()
  const files = new FakeFiles()
  const publish = (...result: string[]) => {
    files.read = async () => new Blob([JSON.stringify({ result })])
  }
  const downloads = { getFilePath: async (_: string, path: string) => ({ path, isUpdated: true }) }
  const words = new SystemBookWords(databases.userDB.glossaryBookWordTable, downloads, files)
  const catalogue = new GlossaryBookRepository(repository, { dbLanguage: 'zh_CN' })
  const ownBooks = new UserGlossaryBookRepository(repository, catalogue, words, clock)
  await catalogue.fetchGlossaryBooks()
  const [published] = await catalogue.getGlossaryBooks(0)
  publish('ticket')
  const copy = published && (await ownBooks.insertUserGlossaryBook(published))
  if (!copy) throw new Error('There is no book')

  let changes = 0
  ownBooks.bookChanges.subscribe(() => changes++)
  await ownBooks.fetchUserGlossaryBookWords(copy)
  expect(changes).toBe(0)
  publish('ticket', 'hotel')
  await ownBooks.fetchUserGlossaryBookWords(copy)
  expect([changes, ownBooks.bookChanges.value]).toEqual([1, { bookId: copy.id, isFetched: true }])
  expect((await ownBooks.getWords(copy))?.map(({ word }) => word)).toEqual(['ticket', 'hotel'])

  const renewed = { getGlossaryBookById: async () => ({ ...published, coverUrl: 'https://example.com/new.png' }) }
  const later = new UserGlossaryBookRepository(repository, renewed, words, clock)
  expect(await later.getCoverUrl(copy)).toBe('https://example.com/new.png')
})
