import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Events } from '#/base/Events'
import { refusal, success } from '#/base/Outcome'
import { aborted } from '#/base/timing/aborted'
import { duringNext } from '#/base/timing/testing'
import { openTestDatabases } from '#/data/databases/testing'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import type { R2UploadService } from '#/model/uploads/R2UploadService'
import { FakeFiles } from '#/platform/Files'
import { FakePreferences } from '#/platform/Preferences'
import type { Article } from './Article'
import { ArticleAssets } from './ArticleAssets'
import { ArticleImports } from './ArticleImports'
import { ArticlePollingManager } from './ArticlePollingManager'
import { ArticleRepository } from './ArticleRepository'
import { ArticleStore } from './ArticleStore'
import { StudyArticleProvider } from './StudyArticleProvider'
import { makeArticle } from './testing'

type Params = Readonly<Record<string, unknown>>

const time = (day: number) => `2027-01-0${day}T08:00:00.000Z`
const three = [1, 2, 3].map((day) => makeArticle({ id: `${day}`, addTime: time(day), updateTime: time(9 - day) }))

interface Server {
  articles: readonly (Article | object)[]
  isReachable: boolean
}

/** A phone and its server, which has these articles and gives two at a time. */
async function openPhone(server: Server = { articles: three, isReachable: true }) {
  const { tablesOf } = await openTestDatabases()
  const preferences = new FakePreferences()
  const questions: Params[] = []
  const http = new FakeHttp(async (path, { params = {} }): Promise<ResultData> => {
    if (!server.isReachable) return { code: -1, failureKind: 'offlineBeforeRequest' }
    const id = params.id ?? new URLSearchParams(path.split('?')[1]).get('id')
    if (path.includes('/delete')) server.articles = server.articles.filter((article) => (article as Article).id !== id)
    if (path.includes('/delete')) return { code: 200 }
    const found = server.articles.find((article) => (article as Article).id === id)
    if (path.includes('/info')) return found ? { code: 200, result: found } : { code: 404 }
    questions.push(params)
    if (params.categoryId === 'gone') return { code: 404 }
    const start = server.articles.findIndex((article) => (article as Article).id === params.lastListId) + 1
    const records = server.articles.slice(start, start + 2)
    const result = {
      records,
      page: { isHaveNext: start + 2 < server.articles.length },
      totalCount: server.articles.length,
    }
    return { code: 200, result }
  })
  const device = { state: 'resumed' as const, onState: () => () => {} }
  const uploadFile = vi.fn<R2UploadService['uploadFile']>(async () => success('https://files.example/film.mp4'))
  const uploads = { uploadFile }
  const files = new FakeFiles()
  /** As a start of the app makes it. */
  function start() {
    const clock = new FakeClock(Date.UTC(2027, 0, 4)) // that of the start before stands still from now on
    const store = new ArticleStore(tablesOf('anna').studyArticleTable)
    const repository = new ArticleRepository(http, store, { pronunciationMode: 'female' })
    const created = makeArticle({ id: 'film', status: 'PROCESSING', from: 'local-file', fromId: 'abc' })
    const creations = new Events<Article>()
    const createArticleByUrl = vi.fn(async () => {
      if (!server.isReachable) return { ok: false, error: { kind: 'unreached', code: -1, message: '' } } as const
      server.articles = [created, ...server.articles]
      store.merge([created])
      creations.tell(created)
      return { ok: true, value: created } as const
    })
    const assets = new ArticleAssets({ downloads: { remove: (path: string) => files.remove(path) } as never, files })
    const imports = new ArticleImports({ store, files, uploads, creation: { createArticleByUrl }, assets, clock })
    new ArticlePollingManager({ store, repository, clock, device })
    const learner = { state: { id: 'me' } }
    const creation = { onCreated: creations.subscribe }
    const provider = new StudyArticleProvider({ store, repository, imports, creation, assets, preferences, learner })
    return { store, assets, imports, provider, creations, createArticleByUrl, clock }
  }
  return { ...start(), start, server, http, questions, uploads, files }
}

const titles = ({ state }: StudyArticleProvider) => state.items.map(({ title }) => title?.replace('Article ', ''))

test('shows page after page, in the order of choice, and each article once', async () => {
  const { provider, questions, server } = await openPhone()
  await provider.refreshData()
  expect(titles(provider)).toEqual(['2', '1'])
  expect(provider.state).toMatchObject({ status: 'ready', isHaveNext: true, totalCount: 3 })
  server.articles = [three[0], { id: 'damaged' }, three[0], three[2]] as Article[]
  await provider.refreshData()
  await provider.loadMoreData()
  expect(questions.at(-1)).toMatchObject({ lastListId: 'damaged', page: 2 })
  expect(titles(provider)).toEqual(['3', '1'])
  provider.setSortType('updateTimeDesc')
  expect(titles(provider)).toEqual(['1', '3'])
})

test('a page that was asked for while the list came anew leaves no gap in it', async () => {
  const five = [5, 4, 3, 2, 1].map((day) => makeArticle({ id: `${day}`, addTime: time(day) }))
  const { provider } = await openPhone({ articles: five, isReachable: true })
  await provider.refreshData()
  await provider.loadMoreData()
  await Promise.all([provider.refreshData(), provider.loadMoreData()])
  expect([titles(provider), provider.state.isHaveNext]).toEqual([['5', '4'], true])
})

test('a list that was on its way when an article was made or deleted has the one, and not the other', async () => {
  const { provider, server, http, store, creations } = await openPhone()
  await provider.refreshData()
  duringNext(http, 'request', () => provider.removeItem(store.get('2') as Article))
  await provider.refreshData()
  expect([titles(provider), store.get('2')]).toEqual([['3', '1'], undefined])
  const created = makeArticle({ id: 'new', title: 'New', addTime: time(9) })
  duringNext(http, 'request', () => {
    server.articles = [created, ...server.articles]
    store.merge([created])
    creations.tell(created)
  })
  await provider.refreshData()
  expect(titles(provider)).toContain('New')
})

test('a list that can’t be asked for keeps what it shows, and the next start has it too', async () => {
  const { provider, server, start } = await openPhone()
  await provider.refreshData()
  server.isReachable = false
  expect(await provider.refreshData()).toBe(false)
  expect(titles(provider)).toHaveLength(2)
  const next = start()
  expect(await next.provider.refreshData()).toBe(false)
  await expect.poll(() => titles(next.provider)).toHaveLength(2)
  expect(next.provider.state.status).toBe('ready')
  expect(await next.provider.refreshData({ keyword: 'clock' })).toBe(false)
  expect(next.provider.state).toMatchObject({ status: 'failed', items: [] })
})

test('without a network, the next start also has the list of what the learner has made', async () => {
  const own = makeArticle({ id: 'own', title: 'Own', author: { id: 'me', name: null, avatar: null } })
  const { provider, server, start } = await openPhone({ articles: [own, ...three], isReachable: true })
  await provider.refreshData()
  server.articles = [own]
  await provider.setFilterType('create')
  server.isReachable = false
  const next = start()
  expect(await next.provider.refreshData()).toBe(false)
  await expect.poll(() => titles(next.provider)).toEqual(['Own'])
  expect(next.provider.state.status).toBe('ready')
})

test('a search or a filter leaves the copy on the phone alone, and the filter outlives the start', async () => {
  const { provider, server, start, questions } = await openPhone()
  await provider.refreshData()
  server.articles = []
  await provider.refreshData({ keyword: 'clock' })
  expect(provider.state).toMatchObject({ status: 'ready', items: [], totalCount: 3 })
  await provider.setFilterType('share')
  const next = start()
  expect(next.provider.state.filterType).toBe('share')
  await next.provider.refreshData()
  expect(questions.at(-1)).toEqual({ source: 'all', type: 'share' })
  expect(await next.store.readLocal()).toHaveLength(2)
})

test('a new article is in the list of all, and not in a group that the learner looks at', async () => {
  const { provider, server, store, creations } = await openPhone()
  const created = makeArticle({ id: 'new', title: 'New' })
  store.merge([created])
  server.articles = []
  await provider.setCategory({ id: 'travel', name: 'Travel' })
  creations.tell(created)
  expect(titles(provider)).toEqual([])
  await provider.setCategory(undefined)
  creations.tell(created)
  expect(titles(provider)).toEqual(['New'])
})

test('a group that another phone has deleted limits the list no longer, nor at the next start', async () => {
  const { provider, start } = await openPhone()
  await provider.limitTo({ category: { id: 'gone', name: 'Stories' } })
  expect(provider.state).toMatchObject({ status: 'ready', category: undefined, totalCount: 3 })
  expect(titles(provider)).toEqual(['2', '1'])
  expect(start().provider.state.category).toBeUndefined()
})

test('an article that can’t be deleted comes back', async () => {
  const { provider, server, store } = await openPhone()
  await provider.refreshData()
  const article = store.get('2') as Article
  server.isReachable = false
  const removal = provider.removeItem(article)
  expect(titles(provider)).toEqual(['1'])
  expect(await removal).toBe(false)
  expect(titles(provider)).toEqual(['2', '1'])
  server.isReachable = true
  expect(await provider.removeItem(article)).toBe(true)
  expect(titles(provider)).toEqual(['1'])
  expect(await store.readLocal()).toHaveLength(1)
})

test('asks for an article until the server has made it, or doesn’t know it any more', async () => {
  const { provider, server, store, clock } = await openPhone()
  const unfinished = makeArticle({ id: 'new', status: 'PROCESSING' })
  server.articles = [unfinished, makeArticle({ id: 'gone', status: 'PROCESSING' })]
  await provider.refreshData()
  server.articles = [{ ...unfinished, status: 'DONE' }]
  server.isReachable = false
  await clock.advance(5000)
  expect(store.get('new')?.status).toBe('PROCESSING')
  server.isReachable = true
  await clock.advance(5000)
  expect(provider.state.items.map(({ status }) => status).toSorted()).toEqual(['DELETED', 'DONE'])
})

test('an import goes on after a restart and a tunnel, and becomes one article, whose film stays on the phone', async () => {
  const { provider, imports, server, start, uploads, clock, files } = await openPhone()
  await provider.refreshData()
  server.isReachable = false
  await imports.add({ file: new File(['film '.repeat(20)], 'My film.MP4'), from: 'local-file' }, 'abc')
  await clock.advance(1000)
  expect(provider.state.items[0]).toMatchObject({ title: 'My film', status: 'FILE-UPLOADING' })
  expect(provider.isArticleExists('local-file', 'abc')).toBe(true)

  const next = start()
  await expect.poll(() => next.imports.state.imports).toHaveLength(1)
  await next.provider.refreshData()
  expect(next.provider.state.items.map(({ title }) => title)).toContain('My film')
  server.isReachable = true
  await next.clock.advance(30_000)
  await expect.poll(() => next.imports.state.imports).toEqual([])
  expect(next.provider.state.items.filter(({ from }) => from)).toMatchObject([{ id: 'film', status: 'PROCESSING' }])
  const film = next.store.get('film') as Article
  expect([...files.files.keys()]).toEqual([await next.assets.getOriginal(film, 'https://other.example/film.mp4')])
  expect(uploads.uploadFile.mock.calls.length).toBeGreaterThan(0)
  await next.clock.advance(60_000)
  expect(next.createArticleByUrl.mock.results).toHaveLength(2) // once into the tunnel
  await next.provider.removeItem(film)
  expect([...files.files.keys()]).toEqual([])
})

test('an import that is deleted stops leaving the phone, and the next one follows', async () => {
  const { imports, uploads, creations } = await openPhone()
  const left: string[] = []
  uploads.uploadFile.mockImplementationOnce(async (_, { signal }) => {
    await aborted(signal as AbortSignal)
    left.push('ended')
    return refusal({ kind: 'cancelled', message: '' })
  })
  const { id } = await imports.add({ file: new File(['film'], 'A.mp4'), from: 'local-file' }, 'a')
  await expect.poll(() => uploads.uploadFile.mock.calls).toHaveLength(1)
  creations.subscribe(() => left.push('created'))
  await imports.add({ file: new File(['other'], 'B.mp4'), from: 'local-file' }, 'b')
  await imports.remove(id)
  await expect.poll(() => left).toEqual(['ended', 'created'])
})
