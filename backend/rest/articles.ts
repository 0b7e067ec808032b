import { type Context, Hono } from 'hono'
import { string } from 'valibot'
import { record } from '#/base/schema'
import { answer, type Env, fewWords, needsAccount, readBody, refuse } from '../answers'
import type { ListedArticle } from '../articles/ArticleShelves'
import { describeArticle, describeArticles, recordingName } from '../articles/describeArticles'
import { published } from '../articles/published'
import { sendStored } from '../files/sendFile'
import { articlesOf, findLibrary } from '../libraries/contents'
import { sharesOf } from '../share/shareOf'
import { harmless } from './assets'

const usualPageSize = 20

/** The app asks for this one when it has none for the learner to begin with. */
const anyArticle = '0'

async function listPage(c: Context<Env>, all: readonly ListedArticle[], places: ReadonlyMap<string, number>) {
  const { lastListId, page = '1', pageSize } = c.req.query()
  const size = Math.min(Number(pageSize) || usualPageSize, 10_000)
  const last = all.findIndex(({ id }) => id === lastListId)
  // The last one that the learner saw may have been deleted since.
  const start = last >= 0 ? last + 1 : lastListId ? (Number(page) - 1) * size : 0
  const records = all.slice(start, start + size)
  return {
    records: await describeArticles(c, records, places),
    page: { isHaveNext: start + size < all.length },
    totalCount: all.length,
  }
}

/** The learners' articles, those that they keep, and the published ones. `newArticles.ts` has them made. */
export const articles = new Hono<Env>()
  .use('/:version/learn/*', needsAccount)
  .get('/v4/learn/article/info', async (c) => {
    const { account, articles } = c.var
    const { id = '' } = c.req.query()
    const article = id === anyArticle ? articles.shelves.suggest(account) : await articles.shelves.find(account, id)
    return article ? answer(c, await describeArticle(c, article)) : refuse(c, 404, 'There is no such article.')
  })
  .get('/v4/learn/article/list', async (c) => {
    const { keyword = '', type, albumId, categoryId, sortOrder = 'desc' } = c.req.query()
    const { sortBy = albumId || categoryId ? 'order' : 'addTime' } = c.req.query()
    const { account } = c.var
    const words = keyword.trim().toLowerCase()
    const isOfType = ({ id, ownerId }: ListedArticle) => {
      const isOwn = ownerId === account.id
      return type === 'share' ? isOwn && shared?.has(id) : !type || isOwn === (type === 'create')
    }
    const isCalled = ({ title, titleZh }: ListedArticle) => `${title}\n${titleZh}`.toLowerCase().includes(words)
    /** Who searches for "umbrella" means the text about one first, and then those that mention it. */
    const isAbout = (article: ListedArticle) => !c.req.query('sortBy') && isCalled(article)
    const direction = sortOrder === 'asc' ? 1 : -1
    const group = albumId
      ? await findLibrary(c, albumId)
      : categoryId
        ? await c.var.groups.findOwn(account.id, categoryId)
        : null
    if (group === undefined) return refuse(c, 404, 'There is no such library or group.')
    const { shelves } = c.var.articles
    const all = await (group ? articlesOf(c, group) : shelves.list(account))
    const places = new Map(group?.articleIds.map((id, index) => [id, group.articleIds.length - index]))
    const key = ({ id, title, addedAt }: ListedArticle) =>
      sortBy === 'order' ? (places.get(id) ?? 0) : sortBy === 'title' ? title : addedAt
    c.var.articles.maker.prepareSoon(all.map(({ id }) => id))
    const shared = type === 'share' ? await sharesOf(c, 'article', all) : undefined
    const mentions = words ? await shelves.findMention(all, words) : undefined
    const found = all.filter(
      (article) => isOfType(article) && (!mentions || isCalled(article) || mentions.has(article.id)),
    )
    return answer(
      c,
      await listPage(
        c,
        found.toSorted((a, b) => Number(isAbout(b)) - Number(isAbout(a)) || (key(a) < key(b) ? -direction : direction)),
        places,
      ),
    )
  })
  .get('/v1/learn/article/stat', async (c) =>
    answer(c, { total: (await c.var.articles.shelves.list(c.var.account)).length }),
  )
  .post('/v3/learn/article/delete', async (c) => {
    await c.var.articles.shelves.remove(c.var.account, c.req.query('id') ?? '')
    return answer(c)
  })
  .post('/v1/learn/article/title/update', async (c) => {
    const wish = await readBody(c, record({ id: string(), title: fewWords }))
    const article = wish ? await c.var.articles.shelves.findOwn(c.var.account, wish.id) : undefined
    if (!wish || !article) return refuse(c, 404, 'There is no such article.')
    await c.var.articles.shelves.change(article, { title: wish.title.trim(), titleZh: null })
    return answer(c)
  })
  .post('/v4/learn/article/play/complete', async (c) => {
    const played = await readBody(c, record({ id: string(), sessionId: string() }))
    const article = played ? await c.var.articles.shelves.find(c.var.account, played.id) : undefined
    if (!played || !article) return refuse(c, 404, 'There is no such article.')
    const { shelves } = c.var.articles
    const counted = await shelves.addPlay(c.var.account, article.id, played.sessionId)
    const plays = await shelves.countPlays(c.var.account, [article.id])
    return answer(c, { playCount: plays.get(article.id) ?? 0, counted })
  })

/** The sounds and sentences of articles. Those of learners open for whoever sees the article, by an address of their own. */
export const articleFiles = new Hono<Env>().get('/articles/:id{[\\w-]+}/:name', async (c) => {
  const { id, name } = c.req.param()
  const { accounts, articles, uploads } = c.var
  const { files, keys, maker, shelves } = articles
  if (published.has(id)) {
    await maker.prepare(id)
    return (await files.send(c, id, name)) ?? c.notFound()
  }
  const reader = await accounts.find((await keys.readerOf(id, c.req.query('key') ?? '')) ?? '')
  const article = reader && (await shelves.find(reader, id))
  if (!article?.revision) return c.notFound() // what is left of one that was shared has none
  const { source } = article
  const file =
    source.kind === 'recording' && name.startsWith(recordingName)
      ? await sendStored(c, await uploads.open(source.file), harmless(source.file))
      : await files.send(c, id, name)
  return file ?? c.notFound()
})
