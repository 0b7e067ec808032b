import type { HttpBindings } from '@hono/node-server'
import type { Context, MiddlewareHandler } from 'hono'
import { type GenericSchema, type InferOutput, pipe, string, transform } from 'valibot'
import { read } from '#/base/schema'
import type { Account } from './accounts/Accounts'
import { type Asker, askerOf, workFor } from './asking'
import type { Parts } from './parts'

/** What a route finds in its context besides the request. */
export interface Env {
  Bindings: HttpBindings
  Variables: Parts & {
    /** The address by which the caller reached this backend; what an answer points to lies under it. */
    origin: string
    /** Only behind `needsAccount`. */
    account: Account
  }
}

/** All services answer in this envelope. Its code tells of success, not the HTTP status. */
export const answer = (c: Context, result: unknown = null) => c.json({ code: 200, message: null, result })

/** Without a message the app has a text of its own for 403 and 500. */
export const refuse = (c: Context, code: number, message: string | null = null) =>
  c.json({ code, message, result: null })

/** Refuses what is too much. Only the API has an envelope: elsewhere, its status of 200 would pass for a success. */
export const turnAway = (c: Context, status: 413 | 429, message: string) =>
  /^\/(api|bff)\//.test(c.req.path) ? refuse(c, status, message) : c.json({ error: message, message }, status)

/** How many bytes come with a request, as it says itself. */
export const lengthOf = (c: Context): number =>
  Number(c.req.header('content-length') ?? (c.req.header('transfer-encoding') ? 50e6 : 0)) // without a length it could be anything

/** Whether this asker may send so much today. It is counted once it has come. */
export const hasRoom = (c: Context<Env>, asker: Asker): boolean =>
  lengthOf(c) === 0 || c.var.room.isFor(asker, lengthOf(c))

export const refuseForToday = (c: Context) =>
  turnAway(
    c,
    429,
    prefersChinese(c) ? '今天上传的内容太多了，请明天再试。' : 'That is too much for today. Try again tomorrow.',
  )

/** The JSON that came with a request. Nothing when something of it is missing or makes no sense: see `unreadable`. */
export async function readBody<Schema extends GenericSchema>(
  c: Context,
  schema: Schema,
): Promise<InferOutput<Schema> | undefined> {
  const body = read(schema, await c.req.json().catch(() => null))
  if (!body.ok) console.warn(`${c.req.method} ${c.req.path}: ${body.error}`)
  return body.ok ? body.value : undefined
}

/** A name or a few words about something. Nobody reads more of them, and a list brings all that a learner has given. */
export const fewWords = pipe(
  string(),
  transform((text) => text.slice(0, 2000)),
)

export const unreadable = (c: Context) => refuse(c, 400, 'Something is missing.')

/** Refuses in the learner's language: the app shows it as it is. */
export const explain = (c: Context, english: string, chinese: string) =>
  refuse(c, 400, prefersChinese(c) ? chinese : english)

export const prefersChinese = (c: Context) => /^zh/i.test(c.req.header('accept-language') ?? '')

export const needsAccount: MiddlewareHandler<Env> = async (c, next) => {
  if (c.var.account) return next() // several subjects ask for it at the same address
  const account = await c.var.accounts.signedIn(c.req.header('token') ?? '')
  if (!account) return refuse(c, 401)
  c.set('account', account)
  const asker = askerOf(c.req.raw, account)
  return hasRoom(c, { ...asker, network: '' }) ? workFor(asker, next) : refuseForToday(c)
}
