import { type Context, Hono } from 'hono'
import { optional, picklist, string } from 'valibot'
import { read, record } from '#/base/schema'
import { cefrLevels } from '#/model/session/CEFRLevel'
import type { Account } from '../Accounts'
import { answer, type Env, needsAccount, refuse } from '../answers'
import { defaultTabOrder, starterBook } from '../seed/guide'
import { pause } from '../TestControl'

/** The account with a new session of the hosted project; without one while the project doesn't answer. */
async function describe(c: Context<Env>, account: Account, patienceMs: number) {
  const opening = c.var.hosted.openSession(account.id).catch((error) => console.warn('No session for the data:', error))
  const session = await Promise.race([opening, pause(patienceMs)])
  if (session) c.var.accounts.change(account, { supabaseUserId: session.user.id })
  return { ...account, supabaseToken: session ? Buffer.from(JSON.stringify(session)).toString('base64') : null }
}

const level = picklist(cefrLevels)
const guideSchema = record({ goals: string(), language: optional(string()), level: optional(level) })

/** Signing in, and who the learner is. */
export const accounts = new Hono<Env>()
  .post('/v1/user/deviceLogin', async (c) => {
    const deviceId = c.req.header('device-id')
    if (!deviceId) return refuse(c, 400, 'The device id is missing.')
    const account = c.var.accounts.ofDevice(deviceId)
    const token = c.var.accounts.signIn(account)
    // A new database takes seconds to open. The app needn't wait: it asks for the rest with the user's information.
    const user = await describe(c, account, 1000)
    return answer(c, { user, token, supabaseToken: user.supabaseToken })
  })
  .post('/v1/user/autoLogin', needsAccount, async (c) => {
    const user = await describe(c, c.var.account, 1000)
    return answer(c, { user, token: c.req.header('token'), supabaseToken: user.supabaseToken })
  })
  .get('/v2/user/info', needsAccount, async (c) => {
    const user = await describe(c, c.var.account, 25_000)
    // The app would take an answer without a session for news, and give up the one it has.
    return user.supabaseToken ? answer(c, user) : refuse(c, 500)
  })
  .post('/v1/user/guide/save', needsAccount, async (c) => {
    const guide = read(guideSchema, await c.req.parseBody())
    if (!guide.ok) return refuse(c, 400, guide.error)
    const { goals, language, level = c.var.account.vocabularyLevel } = guide.value
    c.var.accounts.change(c.var.account, { learningGoal: goals, vocabularyLevel: level })
    const glossaryBookId = starterBook(level, language)
    return answer(c, { glossaryBookId, albumId: null, default_tab_order: defaultTabOrder })
  })
  .post('/v1/user/vocabulary/save', needsAccount, async (c) => {
    const chosen = read(record({ level }), await c.req.parseBody())
    if (!chosen.ok) return refuse(c, 400, chosen.error)
    c.var.accounts.change(c.var.account, { vocabularyLevel: chosen.value.level })
    return answer(c)
  })
