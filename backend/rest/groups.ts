/*
 * Keeps the learner's groups of articles and the list of articles kept from others. Groups are
 * read and changed through c.var.groups, the list through the shelves, and putting articles into
 * either runs through keep. A group is looked up with the account's id before it is changed, so an
 * id that isn't the learner's own ends in the same 404 as an unknown one. Descriptions come from
 * describeAll, also for a single group.
 */
import { type Context, Hono } from 'hono'
import { nullish, string } from 'valibot'
import { list, record } from '#/base/schema'
import { answer, type Env, fewWords, needsAccount, readBody, refuse, unreadable } from '../answers'
import { addArticles, countArticles, removeArticles } from '../libraries/contents'
import type { Group } from '../libraries/Shelf'

async function describeAll(c: Context<Env>, groups: readonly Group[]) {
  // All places are needed even when one group is described, as its order depends on how many there
  // are.
  const places = await c.var.groups.list(c.var.account.id)
  const counts = await countArticles(c, groups)
  // Order counts down from the top: of three places the first gets 3 and the last 1. A group
  // without a place has the index -1 and gets 4, so it comes first.
  return groups
    .map(({ id, name, addedAt, updatedAt }) => ({
      id,
      name,
      addTime: addedAt.toISOString(),
      updateTime: updatedAt.toISOString(),
      order: places.length - places.indexOf(id),
      articleCount: counts.get(id) ?? 0,
    }))
    .toSorted((one, other) => other.order - one.order)
}

const describe = async (c: Context<Env>, group: Group) => (await describeAll(c, [group]))[0]

/**
 * Takes a missing id too, so that callers can look the group up first and check the body
 * afterwards.
 */
const findGroup = (c: Context<Env>, id: string | null | undefined) => c.var.groups.findOwn(c.var.account.id, id ?? '')

const lost = (c: Context) => refuse(c, 404, 'There is no such group.')

/**
 * Missing and null both become null, which stands for the learner's list as a whole instead of one
 * group.
 */
const category = nullish(string(), null)

/** The learners' groups of articles, and the articles of others that they keep. */
export const groups = new Hono<Env>()
  .use('/:version/learn/*', needsAccount)
  .get('/v1/learn/article/category/list', async (c) => {
    const records = await describeAll(c, await c.var.groups.findAllOwn(c.var.account.id))
    return answer(c, { records, page: { isHaveNext: false } })
  })
  .post('/v1/learn/article/category/create', async (c) => {
    const wish = await readBody(c, record({ name: fewWords }))
    const name = wish?.name.trim()
    // A name of spaces is empty after trimming and is refused like an unreadable body.
    if (!name) return unreadable(c)
    return answer(c, await describe(c, await c.var.groups.add(c.var.account.id, { name })))
  })
  .post('/v1/learn/article/category/update', async (c) => {
    const wish = await readBody(c, record({ id: string(), name: fewWords }))
    const name = wish?.name.trim()
    const group = await findGroup(c, wish?.id)
    // An empty name, an unknown group and a change that yields nothing all end in the same answer,
    // lost.
    const changed = name && group && (await c.var.groups.change(group, { name }))
    return changed ? answer(c, await describe(c, changed)) : lost(c)
  })
  .get('/v1/learn/article/category/delete', async (c) => {
    // The result isn't looked at, so deleting a group again gets the same answer as the first
    // time.
    await c.var.groups.remove(c.var.account.id, c.req.query('id') ?? '')
    return answer(c)
  })
  .post('/v1/learn/article/category/order', async (c) => {
    const wish = await readBody(c, record({ ids: list(string()) }))
    if (!wish) return unreadable(c)
    await c.var.groups.order(c.var.account.id, wish.ids)
    return answer(c)
  })
  .post('/v1/learn/article/category/article/order', async (c) => {
    const wish = await readBody(c, record({ categoryId: string(), articleIds: list(string()) }))
    const group = await findGroup(c, wish?.categoryId)
    // An unreadable body gives no group either, and both cases are answered with 404.
    if (!wish || !group) return lost(c)
    await c.var.groups.arrange(group, wish.articleIds)
    return answer(c)
  })
  .post('/v1/learn/article/favorite', async (c) => {
    const wish = await readBody(c, record({ articleId: string(), categoryId: category }))
    if (!wish) return unreadable(c)
    // For one article, success is 1 or 0. A missing group counts as 0 here, so it shares the
    // refusal with an unknown article.
    const { success } = (await keep(c, [wish.articleId], wish.categoryId)) ?? { success: 0 }
    return success > 0 ? answer(c) : refuse(c, 404, 'There is no such article or group.')
  })
  .post('/v2/learn/article/favorite', async (c) => {
    const wish = await readBody(c, record({ articleIds: list(string()), categoryId: category }))
    if (!wish) return unreadable(c)
    const result = await keep(c, wish.articleIds, wish.categoryId)
    // With several articles some may fail, so the counts go to the app, and just a missing group
    // is refused.
    return result ? answer(c, result) : lost(c)
  })
  .post('/v1/learn/article/favorite/delete', async (c) => {
    const wish = await readBody(c, record({ articleId: string(), categoryId: category }))
    if (!wish) return unreadable(c)
    // Without a group the article leaves the learner's list. With one it is taken out of that
    // group, and unkeep isn't called.
    if (wish.categoryId === null) {
      await c.var.articles.shelves.unkeep(c.var.account, wish.articleId)
      return answer(c)
    }
    const group = await findGroup(c, wish.categoryId)
    if (!group) return lost(c)
    await removeArticles(c.var.groups, group, [wish.articleId])
    return answer(c)
  })

/** What is in a group is in the learner's list, too. Nothing when there is no such group. */
async function keep(c: Context<Env>, ids: readonly string[], categoryId: string | null) {
  const { shelves } = c.var.articles
  const group = await findGroup(c, categoryId)
  // This has to come before anything is kept: a wrong group must not leave articles in the list.
  if (categoryId !== null && !group) return undefined
  // Ids that aren't found drop out here. Of three ids with two found, the answer without a group
  // is success 2, failed 1, total 3; with a group, addArticles gets all three and does the
  // counting.
  const known = await shelves.findAll(c.var.account, ids)
  await shelves.keep(c.var.account, known)
  return group
    ? addArticles(c, c.var.groups, group, ids)
    : { success: known.length, failed: ids.length - known.length, total: ids.length }
}
