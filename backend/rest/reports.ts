import { Hono, type MiddlewareHandler } from 'hono'
import { string, record as valuesByName } from 'valibot'
import { answer, type Env, needsAccount, readBody, refuse, unreadable } from '../answers'
import { whoAsks } from '../asking'
import { DailyAmounts } from '../DailyAmounts'

const attributionSchema = valuesByName(string(), string())

/** In bytes: anybody may tell something, without an account. */
const amounts = new DailyAmounts({ account: 1e9, network: 1e9 })

const hasRoom: MiddlewareHandler<Env> = async (c, next) => {
  const asker = whoAsks()
  if (c.var.room.isTight || !amounts.isLeft(asker)) return refuse(c, 429)
  amounts.use(asker, Number(c.req.header('content-length') ?? 0))
  return next()
}

/** What the app tells of itself when no service is named for it: crashes and events. */
export const reports = new Hono<Env>()
  .post('/v1/app/crash-report', hasRoom, async (c) => {
    c.var.reports.add({ crash: await c.req.json() })
    return answer(c)
  })
  .post('/v1/data/report', hasRoom, async (c) => {
    const { events, ...learner } = await c.req.json()
    if (!Array.isArray(events)) return refuse(c, 400, 'The events are missing.')
    // The last ones of a deleted account come when that is gone.
    const owner = (await c.var.accounts.find(String(learner.userId))) ? learner : {}
    for (const event of events) c.var.reports.addEvent({ ...owner, ...event })
    return answer(c)
  })
  .post('/v1/marketing/attributions', needsAccount, async (c) => {
    const said = await readBody(c, attributionSchema)
    if (!said) return unreadable(c)
    const { account, accounts, invitations, reports } = c.var
    reports.addEvent({ ...said, event: 'attribution', userId: account.id })
    // Who has long been here may open a friend's invitation, too.
    if (said.inviteCode && accounts.isNew(account)) await invitations.accept(account, said.inviteCode)
    return answer(c)
  })
  // Everybody gets what helps after a search without a result.
  .get('/v1/app/search-experiment/assignment', (c) =>
    answer(c, { exp_id: c.req.query('exp_id'), variant: 'variant_a', split_percent: 100 }),
  )
