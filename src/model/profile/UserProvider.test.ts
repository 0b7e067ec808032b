import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { duringNext } from '#/base/timing/testing'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { ProfileStore } from './ProfileStore'
import { User, userSchema } from './User'
import { UserProvider } from './UserProvider'
import { UserRepository } from './UserRepository'

const anna = parse(userSchema, { id: 'u1', username: 'anna', email: 'anna@example.com' })
const hosted = { supabaseUserId: 'b0', supabaseToken: btoa('{}') }
const deviceAnswer = { code: 200, result: { token: 'of-device', user: { id: 'd1', ...hosted } } }

/** A server that is asked by path; a 401 calls for a sign-out, unless it refuses the device, as with the API's client. */
function start(answer: (path: string) => ResultData | Promise<ResultData>, follow?: () => Promise<void>) {
  const secrets = new FakeSecrets()
  const profile = new ProfileStore(new FakePreferences(), secrets, { domain: '', origin: 'https://app.test' })
  const clock = new FakeClock()
  const http = new FakeHttp(async (path) => {
    const result = await answer(path)
    if (result.code === 401 && path !== '/v1/user/deviceLogin') void provider.signOut()
    return result
  })
  const provider: UserProvider = new UserProvider(profile, new UserRepository(http), clock, follow)
  return { profile, provider, clock, secrets, http, requests: http.paths }
}

test('signs the device in when there is no account, once for all who ask', async () => {
  const { profile, provider, requests } = start(() => deviceAnswer)
  await Promise.all([provider.refreshToken(), provider.refreshToken()])
  expect(requests).toEqual(['/v1/user/deviceLogin'])
  expect(profile.state).toMatchObject({ token: 'of-device', user: { id: 'd1', username: '' } })
})

test('asks again for the session of the hosted backend when the sign-in of the device came too early for it', async () => {
  const { profile, provider } = start((path) =>
    path === '/v2/user/info'
      ? { code: 200, result: { id: 'd1', ...hosted } }
      : { code: 200, result: { token: 'of-device', user: { id: 'd1' } } },
  )
  await provider.refreshToken()
  await expect.poll(() => profile.isSupabaseLogin).toBe(true)
})

test.each([
  { code: -1 },
  { code: 200, result: { user: { id: 'd1' } } },
  { code: 200, result: { token: 'x', user: { id: 1 } } },
])('stays without an account when the sign-in of the device gives %j', async (result) => {
  const { profile, provider } = start(() => result)
  await provider.refreshToken()
  expect(profile.state).toMatchObject({ token: null, user: null })
})

test.each([
  [['u1'], 'u1'],
  [['u2'], undefined],
])('an account that was %j before takes along what the phone has of %s', async (formerIds, expected) => {
  const followed: unknown[] = []
  const { profile, provider } = start(
    () => ({ code: 200, result: { id: 'u3', ...hosted, formerIds } }),
    async () => {
      followed.push(profile.state.user?.id)
      throw new Error('The databases are open in another tab')
    },
  )
  await provider.signIn(anna, 'of-anna')
  await provider.checkToken()
  expect([followed, profile.state.user?.id]).toEqual([expected ? [expected] : [], 'u3'])
})

test('asks until it has the account and the session of the hosted backend, and then no more', async () => {
  const answers = [{ code: -1 }, { code: 503 }, { code: 200, result: { token: 'of-device', user: { id: 'd1' } } }]
  const { profile, provider, clock, requests } = start((path) => {
    if (path === '/v1/user/deviceLogin') return answers.shift() ?? { code: 400 }
    return requests.length < 5 ? { code: 500 } : { code: 200, result: { id: 'd1', ...hosted } }
  })
  await Promise.all([provider.refreshToken(), provider.refreshToken()])
  await clock.advance(60_000)
  expect(profile.isSupabaseLogin).toBe(true)
  const [signIn, info] = ['/v1/user/deviceLogin', '/v2/user/info']
  expect(requests).toEqual([signIn, signIn, signIn, info, info])
})

test('leaves the device account after a sign-out, and remembers only who was there', async () => {
  const { profile, provider } = start(() => deviceAnswer)
  await profile.change({ token: 'of-anna', user: anna, pushTagId: 'tag', latestLoggedInEmail: anna.email })
  await provider.signOut()
  expect(profile.state).toMatchObject({
    token: 'of-device',
    user: { id: 'd1' },
    pushTagId: null,
    latestLoggedInEmail: 'anna@example.com',
  })
})

test('stays with the device account while its session is renewed', async () => {
  const { profile, provider } = start(() => deviceAnswer)
  await provider.refreshToken()
  await profile.change({ token: 'expired' })
  const seen: unknown[] = []
  profile.subscribe(() => seen.push([profile.state.token, profile.state.user?.id]))
  await provider.signOut()
  expect(seen).toEqual([
    [null, 'd1'],
    ['of-device', 'd1'],
  ])
})

test('a device signs in, and again when its session ends, also while another tab keeps the storage busy', async () => {
  const { profile, provider, secrets, requests } = start(() => deviceAnswer)
  void secrets.exclusively(() => new Promise(() => {}))
  await provider.refreshToken()
  await provider.signOut()
  expect(requests).toEqual(['/v1/user/deviceLogin', '/v1/user/deviceLogin'])
  expect(profile.state.token).toBe('of-device')
})

test('a learner who signs in takes the place of the device account', async () => {
  const { profile, provider } = start(() => deviceAnswer)
  await provider.refreshToken()
  await provider.signIn(anna, 'of-anna')
  await provider.signIn({ ...anna, vocabularyLevel: 'B1' }, null)
  expect(profile.state).toMatchObject({
    token: 'of-anna',
    user: { username: 'anna', vocabularyLevel: 'B1' },
    latestLoggedInUsername: 'anna',
    latestLoggedInEmail: 'anna@example.com',
  })
})

test('tries the sign-in of the device again when a request is refused for want of a token', async () => {
  let isBroken = true
  const { profile, provider } = start(() => (isBroken ? { code: 401 } : deviceAnswer))
  await profile.change({ token: 'expired', user: anna })
  await provider.refreshToken()
  expect(profile.state).toMatchObject({ token: null, user: null })
  isBroken = false
  await provider.signOut()
  expect(profile.state).toMatchObject({ token: 'of-device', user: { id: 'd1' } })
})

test('a token that only another service refuses is held against the API', async () => {
  const complete = { ...anna, supabaseUserId: 'b1', supabaseToken: btoa('{}') }
  const { profile, provider, requests } = start((path) => (path === '/v2/user/info' ? { code: 401 } : deviceAnswer))
  await profile.change({ token: 'expired', user: complete })
  await provider.refreshToken()
  expect(requests).toEqual([])
  await provider.checkToken()
  expect(profile.state).toMatchObject({ token: 'of-device', user: { id: 'd1' } })
})

test('fetches the user only while the session of the hosted backend is missing', async () => {
  const complete = { ...anna, supabaseUserId: 'b1', supabaseToken: btoa('{}') }
  const { profile, provider, requests } = start(() => ({ code: 200, result: complete }))
  await profile.change({ token: 'of-anna', user: anna })
  await provider.refreshToken()
  await provider.refreshToken()
  expect(requests).toEqual(['/v2/user/info'])
  expect(profile.state.user).toEqual(complete)
})

test.each([
  ['of the device', null, deviceAnswer],
  ['about the user before', 'of-ben', { code: 200, result: { id: 'u2', username: 'ben' } }],
])('drops a late answer %s when somebody has signed in meanwhile', async (_, token, late) => {
  let arrive = (_: ResultData) => {}
  const { profile, provider } = start(() => new Promise((resolve) => (arrive = resolve)))
  await profile.change({ token })
  const refresh = provider.refreshToken()
  await profile.change({ token: 'of-anna', user: anna })
  arrive(late)
  await refresh
  expect(profile.state).toMatchObject({ token: 'of-anna', user: anna })
})

test('the level and the goal are kept when the server has taken them', async () => {
  let code = 200
  const { profile, provider } = start(() => ({ code, result: {} }))
  await profile.change({ token: 'of-anna', user: anna })
  expect(await provider.updateUserEnglishLevel('C1')).toBe(true)
  expect(await provider.updateUserLearningGoal('explore_world')).toBe(true)
  code = 500
  expect(await provider.updateUserEnglishLevel('A1')).toBe(false)
  expect(await provider.updateUserLearningGoal('career_advancement')).toBe(false)
  expect(profile.state.user).toEqual({ ...anna, vocabularyLevel: 'C1', learningGoal: 'explore_world' })
})

test('a name and a picture are kept when the server has taken them, each for itself', async () => {
  let code = 200
  const { profile, provider } = start(() => ({ code, result: {} }))
  await profile.change({ token: 'of-anna', user: anna })
  expect([await provider.updateUsername('li'), await provider.updateUserAvatar('https://files/1.jpg')]).toEqual([
    true,
    true,
  ])
  code = 409
  expect(await provider.updateUsername('ben')).toBe(false)
  expect(profile.state.user).toEqual({ ...anna, username: 'li', avatarUrl: 'https://files/1.jpg' })
})

test('only the ways to sign in are read anew', async () => {
  const ways = { email: 'a@b.c', loginType: 'password', uuid: 'n' }
  const { profile, provider } = start(() => ({ code: 200, result: { ...anna, username: 'other', ...ways } }))
  await profile.change({ token: 'of-anna', user: anna })
  await provider.updateUserInfo()
  expect(profile.state.user).toEqual({ ...anna, ...ways })
})

test('a damaged passkey costs neither the others nor the account', () => {
  const passkeys = [{ id: 'never used', createTime: '1', lastUserTime: null }, { keyname: 'without an id' }]
  expect(parse(userSchema, { id: 'u1', passkeys }).passkeys).toMatchObject([{ id: 'never used', keyname: '' }])
})

test.each([
  [{}, '', false],
  [{ username: 'anna', email: '' }, 'anna', false],
  [{ username: 'anna', email: 'a@b.c', loginType: 'google,password' }, 'a@b.c', true],
  [{ username: 'anna', loginType: 'no-password, password' }, 'anna', false],
])('shows %o as "%s"; signs in with a password: %s', (json, name, hasPassword) => {
  const user = parse(userSchema, json)
  expect([User.getDisplayName(user), User.isSupportPasswordLogin(user)]).toEqual([name, hasPassword])
})

test('a name that the learner takes while the account is asked for stays', async () => {
  let username = 'anna'
  const { profile, provider, http } = start((path) => {
    if (path === '/v1/user/updateProfile') username = 'Anna B.'
    return { code: 200, result: { ...anna, username } }
  })
  await provider.signIn(anna, 'of-anna')
  duringNext(http, 'request', () => provider.updateUsername('Anna B.'))
  await provider.checkToken()
  expect(profile.state.user?.username).toBe('Anna B.')
})

test('what the learner chooses before the device has an account is known of it afterwards', async () => {
  const { profile, provider, http } = start((path) => (path === '/v1/user/deviceLogin' ? deviceAnswer : { code: 200 }))
  duringNext(http, 'request', () => provider.refreshToken()) // every request waits for the account
  expect(await provider.updateUserEnglishLevel('C1')).toBe(true)
  expect(profile.state.user).toMatchObject({ id: 'd1', vocabularyLevel: 'C1' })
})
