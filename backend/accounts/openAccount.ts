import type { Context } from 'hono'
import type { Env } from '../answers'
import { pause } from '../TestControl'
import type { Account } from './Accounts'
import { forgetData } from './forgetData'
import type { StoredPasskey } from './Passkeys'

/**
 * The account as the app reads it, with a new session of the hosted project; without one while that doesn't answer.
 *
 * @param isOnly ends all other sessions there.
 */
export async function describeAccount(c: Context<Env>, account: Account, patienceMs: number, isOnly = false) {
  const { accounts, hosted, passkeys } = c.var
  const opening = hosted
    .openSession(account.id, { isOnly })
    .catch((error) => console.warn('No session for the data:', error))
  const session = await Promise.race([opening, pause(patienceMs)])
  return {
    ...(session ? await accounts.change(account, { supabaseUserId: session.user.id }) : account),
    passkeys: (await passkeys.of(account)).map(describePasskey(account)),
    loginType: (await waysToSignIn(c, account)).join(),
    supabaseToken: session ? Buffer.from(JSON.stringify(session)).toString('base64') : null,
  }
}

export const describePasskey =
  ({ username }: Account) =>
  ({ id, displayName, createdAt, lastUsedAt }: StoredPasskey) => ({
    ...{ id, keyname: username, displayName, createTime: createdAt.toISOString() },
    lastUserTime: lastUsedAt?.toISOString() ?? '',
  })

export async function waysToSignIn({ var: { passkeys, passwords } }: Context<Env>, account: Account) {
  const ways = {
    passkey: (await passkeys.of(account)).length > 0,
    password: await passwords.has(account),
    email: account.email,
  }
  return Object.entries(ways).flatMap(([way, isOpen]) => (isOpen ? way : []))
}

/** The learners' tables in the hosted project. An account of which none tells that it was used may be given up for another. */
export const learnersTables = {
  /** What learners do and collect. */
  history: [
    'user_word_learning_log',
    'user_word_learning_status',
    'user_glossary_book_words',
    'user_sentence_book_sentences',
    'user_voice_tones',
    'typing_practice_records',
    'sentence_dictation_records',
  ],
  /** Every account has these from the start, or only beside the others. */
  others: [
    'user_glossary_books',
    'user_sentence_books',
    'user_settings',
    'user_word_learning_completion_log',
    'word_assessment_sessions',
    'word_assessment_items',
    'typing_daily_statistics',
    'typing_word_mistakes',
    'sentence_dictation_word_mistakes',
    'system_notifications',
    'system_notification_reads',
  ],
}

/** Whether there is anything that a learner would miss. */
async function hasHistory({ var: services }: Context<Env>, account: Account) {
  const { articles, dialogues, groups, hosted, invitations, libraries, studySessions } = services
  const { id, supabaseUserId } = account
  if ((await studySessions.has(id)) || (await dialogues.hasSpoken(id))) return true
  for (const shelf of [groups, libraries]) if ((await shelf.list(id)).length > 0) return true
  if ((await invitations.countGuests(account)) > 0 || (await articles.shelves.hasOwn(account))) return true
  const rows = learnersTables.history.map((table) =>
    supabaseUserId ? hosted.rowsOf(supabaseUserId, table, 'id', 1) : [],
  )
  return (await Promise.all(rows)).flat().length > 0
}

/** The account of the device that asks, if it is to join this one: one without a name. */
async function findGiver({ req, var: { accounts } }: Context<Env>, account: Account) {
  const device = await accounts.signedIn(req.header('token') ?? '')
  return device && device.id !== account.id && !device.username ? device : undefined
}

/**
 * What was learned on a device without an account belongs to the first one that is opened there, unless that has a history of
 * its own: then both stay as they are.
 */
async function giveHistory(c: Context<Env>, wanted: Account): Promise<void> {
  const account = await c.var.accounts.present(wanted)
  const device = await findGiver(c, account)
  if (!device) return
  try {
    if ((await hasHistory(c, account)) || !(await hasHistory(c, device))) return
    await forgetData(c, account)
  } catch (error) {
    return console.warn('Nobody knows now who has learned what:', error)
  }
  await c.var.accounts.moveInto(account, device)
}

/**
 * Signs in to an account. The app needn't wait for a database that opens: it asks for the rest with the user's information.
 *
 * @param isTakenOver whoever had the device before has sessions of this account.
 */
export async function openAccount(c: Context<Env>, wanted: Account, { isTakenOver = false } = {}) {
  const { accounts } = c.var
  if (wanted.username && (await findGiver(c, wanted))) await accounts.joinInTurn(() => giveHistory(c, wanted))
  const account = wanted.username ? await accounts.present(wanted) : wanted
  const token = await accounts.signIn(account)
  const user = await describeAccount(c, account, 1000, isTakenOver || account.id !== wanted.id)
  return { user, token, supabaseToken: user.supabaseToken }
}
