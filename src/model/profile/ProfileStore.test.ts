/*
 * Checks how ProfileStore divides a profile between the preferences' text and the secrets, and
 * what is left when loads and changes overlap, fail or meet damaged text. Stores that share one
 * pair of fakes play several tabs or a restart, so many tests judge the outcome by loading a
 * further store. Slow, interrupted or failing storage is made by replacing getItem or setItem on
 * the fake secrets, which therefore has to happen before the step under test.
 */
import { parse } from 'valibot'
import { afterEach, describe, expect, test } from 'vitest'
import { appLogger } from '#/base/log'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { ProfileStore } from './ProfileStore'
import { userSchema } from './User'

const site = { domain: '', origin: 'https://app.test' }
/**
 * Base64 of a JSON object with a refresh token. The last table sets it against '%', which is not
 * Base64.
 */
const session = btoa('{"refresh_token":"s3ssion"}')
const anna = parse(userSchema, {
  id: 'u1',
  username: 'anna',
  email: 'anna@example.com',
  supabaseToken: session,
  supabaseUserId: 'b1',
  passkeys: [{ id: 'p', keyname: 'Phone', createTime: '1', lastUserTime: '2' }],
})

async function load(preferences: FakePreferences, secrets = new FakeSecrets()) {
  const profile = new ProfileStore(preferences, secrets, site)
  await profile.load()
  return profile
}

/** Sealing takes them a moment, as in a browser. */
function slowSecrets() {
  const secrets = new FakeSecrets()
  // Taken before the replacement below, which would otherwise call itself without end.
  const seal = secrets.setItem.bind(secrets)
  secrets.setItem = async (key, value) => {
    await new Promise((done) => setTimeout(done, 10))
    await seal(key, value)
  }
  return secrets
}

// The tests here share one log, and one of them searches its whole history.
afterEach(() => appLogger.clear())

test('writes nothing before the first change, and finds everything again after the last', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  const profile = await load(preferences, secrets)
  expect(preferences.keys()).toEqual([])

  await profile.change({ token: 'api-token', user: anna, showUpdateAppTime: 5 })
  await profile.change({ smartHost: { country: 'CN', host: 'example.cn' }, pushTagId: 'tag', themeMode: 'dark' })
  expect((await load(preferences, secrets)).state).toEqual(profile.state)
})

test('shows the token and the session neither in the stored text nor in the log', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  await (await load(preferences, secrets)).change({ token: 'api-token', user: anna })
  // The secret fields are still there, but as null, while the user's id stays readable.
  expect(preferences.getJson('profile')).toMatchObject({ token: null, user: { id: 'u1', supabaseToken: null } })

  await load(preferences, secrets)
  const log = JSON.stringify(appLogger.history)
  // Shows that something of the profile was logged at all; with an empty log, the search for the
  // keys below would prove nothing.
  expect(log).toContain('anna')
  for (const key of ['api-token', session]) expect(preferences.get('profile') + log).not.toContain(key)
})

test('keeps the keys of the last save when sealing an earlier one takes longer', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  // The first sealing waits 20 ms and the second 0, so without a fixed order 'new' would be
  // written first and then overwritten by 'old'. Once the list is used up, shift() gives
  // undefined, which means no delay.
  const pauses = [20, 0]
  const seal = secrets.setItem.bind(secrets)
  secrets.setItem = async (key, value) => {
    await new Promise((done) => setTimeout(done, pauses.shift()))
    await seal(key, value)
  }
  const profile = await load(preferences, secrets)
  await Promise.all([profile.change({ token: 'old' }), profile.change({ token: 'new' })])
  expect((await load(preferences, secrets)).state.token).toBe('new')
})

test('reading it again, as when the learner comes back, undoes no change that is being stored or made', async () => {
  const secrets = slowSecrets()
  const preferences = new FakePreferences()
  const profile = await load(preferences, secrets)
  // Not awaited: the load on the next line has to run while the token is still being sealed, when
  // storage does not yet hold the new account.
  const signIn = profile.change({ token: 'of-anna', user: anna })
  await profile.load()
  expect(profile.state).toMatchObject({ token: 'of-anna', user: { id: 'u1' } })

  await signIn
  // A second store writes here, so that the next load meets a text that this profile did not write
  // itself.
  await (await load(preferences, secrets)).change({ pushTagId: 'of another tab' })
  const open = secrets.getItem.bind(secrets)
  secrets.getItem = async (key) => {
    // Makes a change in the middle of the load, after it has begun and before it gets its key.
    // What the load then brings must not put the old theme back.
    void profile.change({ themeMode: 'dark' })
    return open(key)
  }
  await profile.load()
  expect(profile.state).toMatchObject({ themeMode: 'dark', token: 'of-anna' })
})

test('stores what is changed while it is read again and nothing is new', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  const profile = await load(preferences, secrets)
  // Neither this change nor the load is awaited, so both are under way when the next change comes.
  // The final comparison of whole states fails if either change is missing from storage.
  void profile.change({ pushTagId: 'tag' })
  void profile.load()
  await profile.change({ token: 'of-anna', user: anna })
  expect((await load(preferences, secrets)).state).toEqual(profile.state)
})

test('stores what is changed while an earlier change is still being stored', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  const profile = await load(preferences, secrets)
  const seal = secrets.setItem.bind(secrets)
  secrets.setItem = async (key, value) => {
    // Nobody awaits this inner change, yet its theme must be in the text as soon as the outer
    // change resolves.
    void profile.change({ themeMode: 'dark' })
    await seal(key, value)
  }
  // Replaces the whole text behind the store's back. The tag survives only if saving merges into
  // what is stored now, not into what was loaded.
  preferences.set('profile', '{"pushTagId":"of another tab"}')
  await profile.change({ token: 'api-token' })
  expect(preferences.getJson('profile')).toMatchObject({ pushTagId: 'of another tab', themeMode: 'dark' })
})

test('a tab that comes back adds its change to what another tab has stored meanwhile', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  // Both load from empty storage, so `back` still knows neither token nor user when it saves its
  // tag. Writing its whole state would sign Anna out.
  const [back, front] = [await load(preferences, secrets), await load(preferences, secrets)]
  await front.change({ token: 'of-anna', user: anna, themeMode: 'dark' })
  await back.change({ pushTagId: 'tag' })
  for (const { state } of [back, await load(preferences, secrets)])
    expect(state).toMatchObject({ token: 'of-anna', user: { id: 'u1' }, themeMode: 'dark', pushTagId: 'tag' })
})

test('a tab that hears of another account waits for its keys, and leaves the account as it is', async () => {
  const preferences = new FakePreferences()
  const secrets = slowSecrets()
  const [back, front] = [await load(preferences, secrets), await load(preferences, secrets)]
  // Reloads at each write of the profile, as a tab would on hearing of another's. The secrets take
  // 10 ms, so text and keys can belong to different accounts for a moment.
  preferences.onChange((key) => key === 'profile' && void back.load())
  await front.change({ token: 'of-device', user: parse(userSchema, { id: 'd1' }) })
  await front.change({ token: 'of-anna', user: anna })
  await back.change({ themeMode: 'dark' })
  for (const { state } of [back, await load(preferences, secrets)])
    expect(state).toMatchObject({ token: 'of-anna', user: { id: 'u1' }, themeMode: 'dark' })
})

test('a tab that comes back takes over a session that another tab has renewed', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  const front = await load(preferences, secrets)
  await front.change({ token: 'expired', user: anna })
  const back = await load(preferences, secrets)
  // Signing out and in again ends with the same user that `back` knows. The token is what differs,
  // and the text does not show it.
  await front.change({ token: null, user: null })
  await front.change({ token: 'newer', user: anna })
  await back.load()
  expect(back.state).toMatchObject({ token: 'newer', user: { id: 'u1' } })
})

test('never joins one account with the token of another', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  await (await load(preferences, secrets)).change({ token: 'of-anna', user: anna })
  // Only the text changes hands; the secrets still hold Anna's token. Loading keeps that token and
  // drops Ben, while the version, which belongs to no account, stays.
  preferences.setJson('profile', { user: { id: 'u2', username: 'ben' }, version: '1.18.0' })
  const { state } = await load(preferences, secrets)
  expect(state).toMatchObject({ token: 'of-anna', user: null, version: '1.18.0' })
})

test('a sign-out holds even when the token could not be deleted', async () => {
  const preferences = new FakePreferences()
  const secrets = new FakeSecrets()
  const profile = await load(preferences, secrets)
  await profile.change({ token: 'of-anna', user: anna })
  // From here on the secrets keep 'of-anna', whatever is saved. The sign-out must therefore be
  // recognised from the text alone.
  secrets.setItem = () => Promise.reject(new Error('no database'))
  await profile.change({ token: null, user: null })
  expect((await load(preferences, secrets)).state).toMatchObject({ token: null, user: null })
})

test('says so when the profile could not be stored, and works on with what it knows', async () => {
  const secrets = new FakeSecrets()
  const fail = () => Promise.reject(new Error('no database'))
  secrets.getItem = fail
  secrets.setItem = fail
  // Without its keys the stored user is not taken over, but the theme, which needs none, is.
  const profile = await load(new FakePreferences({ profile: '{"user":{"id":"u1"},"themeMode":"dark"}' }), secrets)
  expect(profile.state).toMatchObject({ user: null, themeMode: 'dark' })
  // A failed save resolves to false instead of rejecting, and the new value still counts in
  // memory.
  expect(await profile.change({ themeMode: 'light' })).toBe(false)
  expect(profile.state.themeMode).toBe('light')
})

describe('reading an old or damaged profile', () => {
  // A store that was never loaded holds the defaults, against which the damaged profiles are
  // measured.
  const fresh = new ProfileStore(new FakePreferences(), new FakeSecrets(), site).state

  // Each row gives the damage and then what differs from the defaults. An empty object means that
  // the value counts as missing: '3a' is dropped as a time, whereas the text '2' is still read as
  // the number 2.
  test.each([
    ['a text instead of a switch', { isFirstOpen: 'no' }, {}],
    ['a user that is a text', { user: 'anna' }, {}],
    ['a user with a number as id', { user: { id: 7 } }, {}],
    ['a configuration without an address for sounds', { appConfigInfo: { serverConfig: {} } }, {}],
    ['a language that is a number', { dictModeProfile: { dbLanguage: 1 } }, {}],
    ['a list of hosts', { smartHost: ['example.com'] }, {}],
    ['a number of another form', { storageVersionCode: '2' }, { storageVersionCode: 2 }],
    ['no number at all', { storageVersionCode: 'new', showUpdateAppTime: '3a' }, {}],
    ['a time written as a text', { showUpdateAppTime: '1700000000000' }, { showUpdateAppTime: 1_700_000_000_000 }],
    ['a number as a text value', { pushTagId: 12 }, { pushTagId: '12' }],
    [
      "the API's whole host",
      { smartHost: { country: 'US', host: 'api.example.com' } },
      { smartHost: { country: 'US', host: 'example.com' } },
    ],
  ])('%s costs nothing else', async (_, damage, change) => {
    const { state } = await load(new FakePreferences({ profile: JSON.stringify({ version: '1.17', ...damage }) }))
    // The version is sound in each row and has to survive, which shows that the damage did not
    // spread.
    expect(state).toEqual({ ...fresh, version: '1.17', ...change })
  })

  // The first text breaks off and is no JSON; the second is valid JSON but no record.
  test.each(['{"version":', '[]'])('starts afresh from %s', async (text) => {
    expect((await load(new FakePreferences({ profile: text }))).state).toEqual(fresh)
  })
})

// The introduction is left out only if the first run is over and ended in version 1.18.0 or later:
// 1.17.9 shows it again, 1.18.0 does not. A missing or unreadable version counts as too old.
test.each([
  [{}, true],
  [{ isFirstOpen: false }, true],
  [{ isFirstOpen: false, version: '1.17.9' }, true],
  [{ isFirstOpen: false, version: 'new' }, true],
  [{ isFirstOpen: false, version: '1.18.0' }, false],
  [{ isFirstOpen: false, version: '1.18.1' }, false],
  [{ isFirstOpen: true, version: '1.18.1' }, true],
])('with %o, shows the introduction: %s', async (stored, isFirst) => {
  const profile = await load(new FakePreferences({ profile: JSON.stringify(stored) }))
  expect(profile.isFirstLaunchApp).toBe(isFirst)
  // Clearing isFirstOpen would not be enough here: in the second row it is false already, and the
  // introduction is shown all the same.
  await profile.setFirstLaunchCompleted()
  expect(profile.isFirstLaunchApp).toBe(false)
})

// The columns are the user, isUserLogin and isSupabaseLogin. A username makes a learner; the
// hosted backend needs both its id and a session that can be decoded. isLogin holds for any user,
// even one without either.
test.each([
  [{}, false, false],
  [{ username: 'anna' }, true, false],
  [{ supabaseUserId: 'b1', supabaseToken: session }, false, true],
  [{ supabaseUserId: 'b1', supabaseToken: '%' }, false, false],
  [{ supabaseToken: session }, false, false],
])(
  'knows for a user with %o whether a learner and the hosted backend are signed in',
  async (user, isUser, isHosted) => {
    const profile = await load(new FakePreferences())
    expect(profile.isLogin).toBe(false)
    await profile.change({ user: parse(userSchema, user) })
    expect([profile.isLogin, profile.isUserLogin, profile.isSupabaseLogin]).toEqual([true, isUser, isHosted])
  },
)
