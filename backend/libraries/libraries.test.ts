import { parse } from 'valibot'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dataList } from '#/data/http/DataList'
import { articleSchema } from '#/model/articles/Article'
import { articleCategorySchema } from '#/model/articles/ArticleCategory'
import { type ArticleAlbum, articleAlbumSchema } from '#/model/libraries/ArticleAlbum'
import { ask, signIn } from '../ask'
import { type Backend, startBackend } from '../server'
import { publishedLibraries } from './published'

let backend: Backend
let token: string
beforeAll(async () => {
  backend = await startBackend()
  token = await signIn(backend)
})
afterAll(() => backend.close())

const get = async (path: string) => (await ask(backend, 'GET', path, { token })).result
const post = (path: string, json: object) => ask(backend, 'POST', path, { json, token })
const collect = (path: string, albumId: string) => {
  const form = new FormData()
  form.set('albumId', albumId)
  return ask(backend, 'POST', path, { form, token })
}

const readAlbums = async (path: string) => parse(dataList(articleAlbumSchema), await get(path))
const listIds = async () => (await readAlbums('/v1/learn/album/list')).records.map(({ id }) => id)
const readArticles = async (query: string) =>
  parse(dataList(articleSchema), await get(`/v4/learn/article/list?sortBy=order&sortOrder=desc&${query}`)).records
const create = async (name: string) =>
  parse(articleAlbumSchema, (await post('/v1/learn/album/create', { name, description: 'Mine' })).result)

test('the plaza has at least 20 libraries, each with articles and a cover of its own', async () => {
  const albums: ArticleAlbum[] = []
  let isHaveNext = true
  while (isHaveNext) {
    const last = albums.at(-1)
    const page = await readAlbums(`/v1/learn/album/featured?pageSize=20&page=1${last ? `&lastListId=${last.id}` : ''}`)
    albums.push(...page.records)
    isHaveNext = page.page?.isHaveNext ?? false
  }
  expect(albums.length).toBeGreaterThanOrEqual(20)
  expect(new Set(albums.map(({ id }) => id)).size).toBe(publishedLibraries.size)
  for (const { articleCount } of albums) expect(articleCount).toBeGreaterThan(1)
  const cover = await fetch(albums[0]?.coverImage ?? '')
  expect(cover.headers.get('content-type')).toContain('image/svg+xml')
})

test('a name without end is cut short, since each list brings all of them', async () => {
  expect((await create('x'.repeat(500_000))).name.length).toBeLessThan(5000)
})

test.each([
  ['exam_score_improvement', 'B1', 'Gaokao: Facts and Ideas'],
  ['exam_score_improvement', 'A1', 'First Steps'],
  ['travel_abroad', 'B1', 'Ready for More'],
])('who learns for %s at level %s is led to %s', async (goals, level, first) => {
  const form = new FormData()
  for (const [name, value] of Object.entries({ goals, level })) form.set(name, value)
  await ask(backend, 'POST', '/v1/user/guide/save', { form, token })
  const { records } = await readAlbums('/v1/learn/album/recommended')
  expect(records[0]?.name).toBe(first)
})

test('a library keeps its articles in the order that they get, and an article that is added twice once', async () => {
  const { id: albumId } = await create('Travel')
  const all = parse(dataList(articleSchema), await get('/v4/learn/article/list')).records.map(({ id }) => id)
  const [one = '', two = '', three = ''] = all
  const added = await post('/v2/learn/album/articles/add', { albumId, articleIds: [one, two, three, 'nobody'] })
  expect(added.result).toEqual({ success: 3, failed: 1, total: 4 })
  await post('/v2/learn/album/articles/add', { albumId, articleIds: [one] })
  await post('/v1/learn/album/article/order', { albumId, articleIds: [two, three, one] })
  expect((await readArticles(`albumId=${albumId}`)).map(({ id }) => id)).toEqual([two, three, one])
  await post('/v1/learn/album/articles/delete', { albumId, articleId: three })
  expect((await readArticles(`albumId=${albumId}`)).map(({ id }) => id)).toEqual([two, one])
})

test('collecting twice is collecting once; an own library is not lost by giving it up as a favourite', async () => {
  const own = await create('Own')
  const [published = ''] = publishedLibraries.keys()
  await collect('/v1/learn/album/favorite', published)
  await collect('/v1/learn/album/favorite', published)
  expect((await listIds()).filter((id) => id === published)).toHaveLength(1)
  await post('/v1/learn/album/order', { ids: [own.id, published] })
  expect((await listIds()).slice(0, 2)).toEqual([own.id, published])
  await collect('/v1/learn/album/favorite/delete', published)
  expect((await collect('/v1/learn/album/favorite/delete', own.id)).code).toBe(400)
  expect(await listIds()).toContain(own.id)
  expect(await listIds()).not.toContain(published)
})

test('nobody sees or changes the library or the group of another learner', async () => {
  const { id } = await create('Private')
  const group = parse(articleCategorySchema, (await post('/v1/learn/article/category/create', { name: 'Mine' })).result)
  const stranger = await signIn(backend, 'device-2')
  const codes = await Promise.all([
    ask(backend, 'GET', `/v1/learn/album/info?id=${id}`, { token: stranger }),
    ask(backend, 'GET', `/v4/learn/article/list?albumId=${id}`, { token: stranger }),
    ask(backend, 'GET', `/v4/learn/article/list?categoryId=${group.id}`, { token: stranger }),
    ask(backend, 'POST', '/v1/learn/album/update', { json: { id, name: 'Stolen' }, token: stranger }),
  ])
  expect(codes.map(({ code }) => code)).toEqual([404, 404, 404, 404])
  await ask(backend, 'GET', `/v1/learn/album/delete?id=${id}`, { token: stranger })
  expect(await listIds()).toContain(id)
})

test.each(['album', 'article/category'])(
  'an empty %s that is made again, since the answer got lost, is one',
  async (kind) => {
    const make = async () => (await post(`/v1/learn/${kind}/create`, { name: 'Unheard' })).result as { id: string }
    const { id } = await make()
    expect((await make()).id).toBe(id)
  },
)

test('an article leaves its group and stays in the list', async () => {
  const group = parse(articleCategorySchema, (await post('/v1/learn/article/category/create', { name: 'B' })).result)
  const [article] = await readArticles('')
  const member = { articleId: article?.id, categoryId: group.id }
  await post('/v1/learn/article/favorite', member)
  expect((await readArticles(`categoryId=${group.id}`)).map(({ id }) => id)).toEqual([article?.id])
  await post('/v1/learn/article/favorite/delete', member)
  expect(await readArticles(`categoryId=${group.id}`)).toEqual([])
  expect((await readArticles('')).map(({ id }) => id)).toContain(article?.id)
})

test("a day's article names its library in the learner's language", async () => {
  const [library] = publishedLibraries.values()
  await collect('/v1/learn/album/favorite', `${library?.id}`)
  const session = { sessionId: 's', activityType: 'article_read', durationMs: 90_000, date: '2027-01-01' }
  await post('/v1/study/session', { ...session, resourceType: 'article', resourceId: library?.articleIds[0] })
  const headers = { 'accept-language': 'zh-CN' }
  const day = await ask(backend, 'GET', '/v1/study/daily-detail?date=2027-01-01', { token, headers })
  expect(day.result).toMatchObject({ items: [{ albumId: library?.id, albumName: library?.nameZh }] })
})
