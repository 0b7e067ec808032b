/*
 * Lets learners share an article or a library, and lets others open it, with a password where one
 * is set. One factory builds the same four routes for both kinds, which differ in path, form field
 * and where the item is looked up. Changing and ending a share go through findOwn, so they reach
 * only the learner's own. The handlers read c.var.account, so needsAccount has to run before them.
 */
import { type Context, Hono } from 'hono'
import { boolean, integer, maxLength, minValue, nullish, number, pipe, string, toUpperCase, trim } from 'valibot'
import { record } from '#/base/schema'
import { answer, type Env, explain, needsAccount, prefersChinese, readBody, refuse } from '../answers'
import { networkOf } from '../asking'
import { publishedLibraries } from '../libraries/published'
import type { Share, SharedKind } from '../share/Shares'
import { describeShare, findShare, sharesOf } from '../share/shareOf'

/** Phones write small letters by themselves, and passwords have none. */
const password = nullish(pipe(string(), trim(), toUpperCase(), maxLength(20)), null)
const openSchema = record({ id: string(), password })
const settingsSchema = record({
  id: string(),
  password,
  expired: pipe(number(), integer(), minValue(0)),
  isForward: boolean(),
})

/** Perhaps the learner has ended it on another phone. */
const lost = (c: Context) => refuse(c, 404, prefersChinese(c) ? '这个分享已不存在。' : 'This is no longer shared.')

/** One of the learner's own. */
async function findOwn(c: Context<Env>, kind: SharedKind, id: string | undefined): Promise<Share | undefined> {
  const share = await findShare(c, kind, id ?? '')
  // Somebody else's share looks the same as a missing one, so the caller can't tell the two apart.
  return share?.ownerId === c.var.account.id ? share : undefined
}

/** What learners let others see. Articles and libraries are shared alike. */
const sharing = (kind: SharedKind, path: string, itemKey: 'learnId' | 'albumId') =>
  new Hono<Env>()
    .post(`${path}/create`, async (c) => {
      const { account, articles, libraries, shares } = c.var
      const id = String((await c.req.parseBody())[itemKey] ?? '')
      // A library is looked for among the published ones first, and only then among those of
      // learners.
      const item =
        kind === 'article'
          ? await articles.shelves.findAny(id)
          : (publishedLibraries.get(id) ?? (await libraries.find(id)))
      if (!item) return lost(c)
      if (item.ownerId === account.id) return answer(c, describeShare(c, await shares.create(account.id, kind, id)))
      // Who doesn't own the item makes no new share, but may pass on one that sharesOf already has
      // for it.
      const share = (await sharesOf(c, kind, [item])).get(id)
      return share ? answer(c, share) : explain(c, 'Only its owner can share it.', '只有作者可以分享。')
    })
    .post(`${path}/info`, async (c) => {
      const wish = await readBody(c, openSchema)
      const share = wish && (await findShare(c, kind, wish.id))
      if (!share) return lost(c)
      const { account, shares } = c.var
      if (shares.isExpired(share)) return refuse(c, 410, 'This is no longer shared.')
      // The password is checked after existence and expiry, so a lost or ended share costs no try.
      // Undefined means too many tries and must be told apart before the next line, where it would
      // pass for a wrong password.
      const isRight = await shares.isRight(account.id, share, wish.password, networkOf(c.req.raw))
      if (isRight === undefined) return refuse(c, 429, 'Too many tries.')
      if (!isRight) return refuse(c, 403, 'The password is missing or wrong.')
      // Reached only with the right password, so refused tries don't count as opened.
      await shares.open(account.id, share)
      return answer(c, describeShare(c, share))
    })
    .post(`${path}/update`, async (c) => {
      const wish = await readBody(c, settingsSchema)
      const share = await findOwn(c, kind, wish?.id)
      if (!wish || !share) return lost(c)
      const { expired, isForward, password } = wish
      // An emptied field takes the password away: "  " is trimmed to "", which becomes null, and
      // null is what marks a share as open to everybody.
      await c.var.shares.change(share, { expired, isForward, password: password || null })
      return answer(c)
    })
    .get(`${path}/delete`, async (c) => {
      const share = await findOwn(c, kind, c.req.query('id'))
      if (share) await c.var.shares.remove(share)
      return answer(c) // it may have been deleted before
    })

/**
 * Hono runs handlers in the order they are added, so the check for an account stands before both
 * routes. Its pattern covers /v1/learn/share/create as well as /v1/learn/album/share/create.
 */
export const share = new Hono<Env>()
  .use('/:version/learn/*', needsAccount)
  .route('/', sharing('article', '/v1/learn/share', 'learnId'))
  .route('/', sharing('album', '/v1/learn/album/share', 'albumId'))
