import { Hono } from 'hono'
import { answer, type Env, needsAccount, refuse } from '../answers'

/** Signing in, and who the learner is. */
export const accounts = new Hono<Env>()
  .post('/v1/user/deviceLogin', (c) => {
    const deviceId = c.req.header('device-id')
    if (!deviceId) return refuse(c, 400, 'The device id is missing.')
    const account = c.var.accounts.ofDevice(deviceId)
    return answer(c, {
      user: account,
      token: c.var.accounts.signIn(account),
      supabaseToken: account.supabaseToken,
    })
  })
  .post('/v1/user/autoLogin', needsAccount, (c) => {
    const { account } = c.var
    return answer(c, { user: account, token: c.req.header('token'), supabaseToken: account.supabaseToken })
  })
  .get('/v2/user/info', needsAccount, (c) => answer(c, c.var.account))
