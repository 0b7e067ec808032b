/*
 * Gives the push key to anybody who asks, and turns the subscription of a signed-in phone into a
 * token that goes back to it.
 */
import { Hono } from 'hono'
import { answer, type Env, needsAccount, readBody, refuse } from '../answers'
import { pushSubscriptionSchema } from '../PushMessages'

/** Where phones say how they are reached while the app is closed. */
export const push = new Hono<Env>()
  .get('/v1/push/key', async (c) => answer(c, { publicKey: await c.var.push.publicKey() }))
  .post('/v1/push/subscribe', needsAccount, async (c) => {
    const subscription = await readBody(c, pushSubscriptionSchema)
    // An unreadable body and a subscription that yields no token end in the same 400.
    const token = subscription && (await c.var.push.subscribe(c.var.account, subscription))
    return token ? answer(c, { token }) : refuse(c, 400, 'This phone can’t be reached.')
  })
