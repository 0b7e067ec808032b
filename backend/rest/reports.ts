import { Hono } from 'hono'
import { string, record as valuesByName } from 'valibot'
import { read } from '#/base/schema'
import { answer, type Env, needsAccount, refuse } from '../answers'

const attributionSchema = valuesByName(string(), string())

/** What the app tells of itself when no service is named for it: crashes and events. */
export const reports = new Hono<Env>()
  .post('/v1/app/crash-report', async (c) => {
    c.var.reports.add({ crash: await c.req.json() })
    return answer(c)
  })
  .post('/v1/data/report', async (c) => {
    const { events, ...learner } = await c.req.json()
    if (!Array.isArray(events)) return refuse(c, 400, 'The events are missing.')
    for (const event of events) c.var.events.add({ ...learner, ...event })
    return answer(c)
  })
  .post('/v1/marketing/attributions', needsAccount, async (c) => {
    const said = read(attributionSchema, await c.req.json().catch(() => null))
    if (!said.ok) return refuse(c, 400, said.error)
    const { account, accounts, events, invitations } = c.var
    events.add({ event: 'attribution', userId: account.id, ...said.value })
    // Who has long been here may open a friend's invitation, too.
    if (said.value.inviteCode && accounts.isNew(account)) invitations.accept(account.id, said.value.inviteCode)
    return answer(c)
  })
  // Everybody gets what helps after a search without a result.
  .get('/v1/app/search-experiment/assignment', (c) =>
    answer(c, { exp_id: c.req.query('exp_id'), variant: 'variant_a', split_percent: 100 }),
  )
