import { afterAll, expect, test } from 'vitest'
import { startBackend } from '#/../backend/server'
import { FakeClock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import { UserGlossaryBook } from '#/data/synced/models/UserGlossaryBook'
import { openPhone } from '#/data/synced/testing'
import { BookList } from './BookList'
import { GlossaryBookRepository } from './GlossaryBookRepository'

const backend = await startBackend()
afterAll(() => backend.close())

async function start(counts: Readonly<Record<string, number>> = {}) {
  const { repository, signIn, device } = await openPhone(backend)
  await signIn()
  const clock = new FakeClock()
  const books = Object.keys(counts).map((name, at) =>
    UserGlossaryBook.create(
      {
        userId: 'anna',
        name,
        glossaryBookId: name,
        isDefault: name === 'Default',
        type: name.startsWith('Copy') ? 'system' : 'user',
        createdAt: `2027-01-0${at + 1}T00:00:00Z`,
      },
      clock,
    ),
  )
  let known: typeof books = [] // on this phone
  const own = {
    getBooks: async () => known,
    fetchBooks: async () => {
      known = books
      return { ok: true, value: books, isOld: false } as const
    },
    getWordCount: async ({ name }: UserGlossaryBook) => counts[name ?? ''] ?? 0,
  }
  const catalogue = new GlossaryBookRepository(repository, { dbLanguage: 'zh_CN' })
  const learner = new ValueStore('anna')
  const list = new BookList(catalogue, own, { record: () => {} }, learner)
  return { list, device, learner }
}

test('own books come first the default one, then collections, then copies; empty collections not at all', async () => {
  const { list } = await start({ 'Copy A': 0, Travel: 3, Empty: 0, Default: 1, 'Copy B': 45, Food: 2 })
  await list.open()
  expect(list.state.ownBooks?.map(({ name }) => name)).toEqual(['Default', 'Travel', 'Food', 'Copy A', 'Copy B'])
})

test('a new phone shows no empty list before the backend has answered', async () => {
  const { list } = await start({ Travel: 3 })
  const shown: (number | undefined)[] = []
  list.subscribe(() => shown.push(list.state.ownBooks?.length))
  await list.open()
  expect(shown.filter((count) => count !== undefined)).toEqual([1])
})

test('who signs in next sees no books of the learner before', async () => {
  const { list, learner } = await start({ Travel: 3 })
  await list.open()
  learner.value = 'ben'
  expect(list.state.ownBooks).toBeNull()
})

test('the catalogue stays when the backend cannot be asked, and a missing one is no empty one', async () => {
  const { list, device } = await start()
  device.network = 'none'
  await list.open()
  expect(list.state).toMatchObject({ status: 'failed', categories: [] })
  device.network = 'wifi'
  expect(await list.refresh()).toBe(true)
  expect(list.state.status).toBe('ready')
  device.network = 'none'
  expect(await list.refresh()).toBe(false)
  expect(list.state.books).toHaveLength(34)
  await list.search('天气')
  expect(list.state.books.map(({ name }) => name)).toContain('天气英语')
  await list.open()
  expect(list.state.books).toHaveLength(34)
  expect(list.state.categories.some(({ subCategories }) => subCategories.length > 0)).toBe(true)
})
