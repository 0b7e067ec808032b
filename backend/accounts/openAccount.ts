import type { Context } from 'hono'
import type { Env } from '../answers'
import { pause } from '../TestControl'
import type { Account } from './Accounts'

/** The account as the app reads it, with a new session of the hosted project; without one while that doesn't answer. */
export async function describeAccount(c: Context<Env>, account: Account, patienceMs: number) {
  const { accounts, hosted } = c.var
  const opening = hosted.openSession(account.id).catch((error) => console.warn('No session for the data:', error))
  const session = await Promise.race([opening, pause(patienceMs)])
  if (session) accounts.change(account, { supabaseUserId: session.user.id })
  return {
    ...account,
    passkeys: accounts.passkeysOf(account).map(describePasskey(account)),
    loginType: waysToSignIn(c, account).join(),
    supabaseToken: session ? Buffer.from(JSON.stringify(session)).toString('base64') : null,
  }
}

export const describePasskey =
  ({ username }: Account) =>
  ({ id, displayName, createTime, lastUserTime }: ReturnType<Env['Variables']['accounts']['passkeysOf']>[number]) => ({
    ...{ id, keyname: username, displayName, createTime, lastUserTime },
  })

export function waysToSignIn({ var: { accounts } }: Context<Env>, account: Account): string[] {
  const ways = {
    passkey: accounts.passkeysOf(account).length > 0,
    password: accounts.passwordOf(account),
    email: account.email,
  }
  return Object.entries(ways).flatMap(([way, isOpen]) => (isOpen ? way : []))
}

/** Signs in to an account. The app needn't wait for a database that opens: it asks for the rest with the user's information. */
export async function openAccount(c: Context<Env>, account: Account) {
  const token = c.var.accounts.signIn(account)
  const user = await describeAccount(c, account, 1000)
  return { user, token, supabaseToken: user.supabaseToken }
}
