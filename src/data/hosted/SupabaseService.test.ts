/*
 * Runs the learner's session and the questions asked with it against a local backend that all
 * tests here share, with a newly opened phone for each test. Since the backend goes on counting
 * from test to test, the number of requests is compared with a count taken just before, not with a
 * fixed number.
 */
import { randomUUID } from 'node:crypto'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '#/../backend/server'
import { openPhone, type Phone } from '#/data/synced/testing'
import { SupabaseDataSource } from './SupabaseDataSource'

const backend = await startBackend()
afterAll(() => backend.close())

let phone: Phone
beforeEach(async () => {
  phone = await openPhone(backend)
})
// Gives back the real `Date.now`, or the shifted clock of one test would reach the next.
afterEach(() => void vi.restoreAllMocks())

const whoAmI = async ({ supabase }: Phone) => (await supabase.getSession())?.user.id

// The old session is ended in `#openSession`, which finds a stored user other than the learner and
// signs out there. That the backend no longer knows Anna's refresh token shows that it ended there
// too, not just on the phone.
test('has the session of whoever uses the app, and ends that of the one before', async () => {
  expect(await whoAmI(phone)).toBeUndefined()
  const anna = await phone.signIn('anna')
  const session = await phone.supabase.getSession()
  expect(session?.user.id).toBe(anna)
  const ben = await phone.signIn('ben')
  expect(await whoAmI(phone)).toBe(ben)
  const { auth } = await phone.supabase.client
  const { error } = await auth.refreshSession({ refresh_token: session?.refresh_token ?? '' })
  expect(error?.code).toBe('refresh_token_not_found')
})

test('has it also for a learner who comes while nobody is still being looked for', async () => {
  await phone.signIn()
  const { learner } = phone.supabase
  const known = { ...learner }
  Object.assign(learner, { userId: undefined, sessionJson: '' })
  // This search starts without a user id. The learner is back before it finishes, and the next
  // call shares its promise, so `#findSession` has to notice the changed id and begin again;
  // otherwise the answer would be undefined.
  void phone.supabase.getSession()
  Object.assign(learner, known)
  expect(await whoAmI(phone)).toBe(known.userId)
})

test('goes on with its own session at the next start, and gets a new one when that has ended', async () => {
  const userId = await phone.signIn()
  const session = await phone.supabase.getSession()
  const asked = () => backend.received('/v2/user/info').length
  const before = asked()
  const next = phone.restart()
  expect((await next.getSession())?.access_token).toBe(session?.access_token)
  expect(asked()).toBe(before)

  await (await next.client).auth.signOut() // from another device, everywhere
  const last = phone.restart()
  expect((await last.getSession())?.user.id).toBe(userId)
  expect(asked()).toBe(before + 1)
})

// Only the first request gets the 401: `ask` renews the session and puts the same question again,
// which then succeeds. The changed refresh token proves the renewal.
test('gets a new session when the backend ends the old one before its time', async () => {
  await phone.signIn()
  const session = await phone.supabase.getSession()
  backend.behave('GET /data/rest/v1/user_glossary_books', { status: 401, times: 1 })
  const books = await phone.supabase.ask((client) => client.from('user_glossary_books').select())
  expect(books).toEqual({ ok: true, value: [] })
  expect((await phone.supabase.getSession())?.refresh_token).not.toBe(session?.refresh_token)
})

test('keeps its session on a phone whose clock is three hours ahead', async () => {
  // Taken before the spy replaces it; a mock that called `Date.now` itself would never return.
  const { now } = Date
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 3 * 60 * 60 * 1000)
  await phone.signIn()
  await phone.supabase.getSession() // the one that came with the account seems to have ended
  const renewals = () => backend.received('POST /data/auth/v1/token').length
  const before = renewals()
  await phone.supabase.ask((client) => client.from('user_glossary_books').select())
  expect(renewals()).toBe(before)
})

test('asks nothing for a learner with the session of the one before', async () => {
  await phone.signIn('anna')
  await phone.supabase.getSession()
  void phone.supabase.getSession() // looks for it again when somebody else comes
  // Only the id changes, while the session text is still Anna's, so `ask` finds no session of this
  // user and refuses before the question is sent.
  Object.assign(phone.supabase.learner, { userId: randomUUID() })
  const books = await phone.supabase.ask((client) => client.from('user_glossary_books').select())
  expect(books).toMatchObject({ ok: false, error: { kind: 'unreached' } })
})

test('says why it does nothing, and gives the private file to learners only', async () => {
  const source = new SupabaseDataSource(phone.supabase)
  expect(await source.getContentFromBucketWithPrivateFile()).toMatchObject({ error: { kind: 'unreached' } })
  await phone.signIn()
  const file = await source.getContentFromBucketWithPrivateFile()
  expect(file.ok && JSON.parse(file.value)).toHaveProperty('models')
  const finish = () => source.rpc('finish_current_learning_session', { book_id: 'no id' })
  expect(await finish()).toMatchObject({ error: { kind: 'refused' } })
  // The backend lacks this procedure, which counts as being behind the app, so asking later may
  // help. The malformed id above is refused for good.
  expect(await source.rpc('procedure_of_tomorrow', {})).toMatchObject({ error: { kind: 'unreached' } })
  phone.device.network = 'none'
  expect(await finish()).toMatchObject({ error: { kind: 'unreached' } })
})
