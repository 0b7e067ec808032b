import { describe, expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { JsonObject } from '#/base/json'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { duringNext } from '#/base/timing/testing'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import type { User } from '#/model/profile/User'
import { type PasskeyAnswer, type PasskeyFailure, Passkeys } from '#/platform/Passkeys'
import { AccountPasskeys } from './AccountPasskeys'
import { AccountRepository } from './AccountRepository'
import { AuthRepository } from './AuthRepository'
import { SignIn } from './SignIn'
import { SignOut } from './SignOut'

const email = 'li@example.com'
const user = { id: 'u1', username: 'li' }
const opened = { code: 200, result: { verified: true, token: 'of-li', user } }
const signed: PasskeyAnswer = { id: 'p1', rawId: 'p1', response: { clientDataJSON: 'c', signature: 's' } }

class FakePasskeys extends Passkeys {
  isSupported = true
  hasLock = true
  answer: Outcome<PasskeyAnswer, PasskeyFailure> = success(signed)
  readonly asked: JsonObject[] = []
  canAuthenticate = async () => this.hasLock
  create = async (options: JsonObject) => this.get(options)
  get = async (options: JsonObject) => {
    this.asked.push(options)
    return this.answer
  }
}

function start(answers: Readonly<Record<string, ResultData>>) {
  const http = new FakeHttp((path) => answers[path] ?? { code: 500 })
  const passkeys = new FakePasskeys()
  const auth = new AuthRepository(http, passkeys)
  const provider = { signIn: vi.fn(async () => {}) }
  const device = { id: 'device', supabaseUserId: 'of-device' } as User
  const hasCollected = async (id: string) => id === 'of-device'
  const signIn = new SignIn(new AccountRepository(http), auth, provider, { state: { user: device } }, hasCollected)
  return { http, passkeys, auth, provider, signIn }
}

describe('after the address', () => {
  const options = { code: 200, result: { challenge: 'x' } }
  const check = (type: string, rawIds = ['p1']) => ({ code: 200, result: { type, rawIds, codeLength: 6 } })
  const server = (type: string) => ({
    '/v2/user/checkLoginType': check(type),
    '/v1/user/sendEmailCode': { code: 200, result: { codeLength: 4 } },
    '/v1/login/options': options,
    '/v1/login/verification': opened,
  })

  test.each([
    ['email', {}, { kind: 'code', codeLength: 6 }],
    ['password,email', {}, { kind: 'password' }],
    ['passkey,password', {}, { kind: 'signedIn' }],
    ['passkey,password', { answer: refusal('cancelled') }, { kind: 'password' }],
    ['passkey,password', { isSupported: false }, { kind: 'password' }],
    ['passkey,email', { hasLock: false }, { kind: 'code', codeLength: 4 }],
    ['passkey', { answer: refusal('cancelled') }, { kind: 'code', codeLength: 4 }],
  ] as const)('%s on a device with %j leads on with %j', async (type, device, next) => {
    const { signIn, passkeys, provider } = start(server(type))
    Object.assign(passkeys, device)
    expect(await signIn.begin(email)).toEqual(next)
    expect(provider.signIn).toHaveBeenCalledTimes(next.kind === 'signedIn' ? 1 : 0)
  })

  test('who has left the page is asked for no passkey', async () => {
    const { signIn, passkeys } = start(server('passkey'))
    expect([await signIn.begin(email, () => false), passkeys.asked]).toEqual([undefined, []])
  })

  test('one of several passkeys is chosen first, and then signs for itself', async () => {
    const { signIn, http, passkeys } = start({
      ...server('passkey'),
      '/v2/user/checkLoginType': check('passkey', ['p1', 'p2']),
    })
    await signIn.begin(email)
    const bodies = http.requests.filter(({ path }) => path === '/v1/login/options').map(({ options }) => options.json)
    expect([bodies, passkeys.asked.length]).toEqual([[undefined, { rawId: 'p1' }], 2])
  })
})

test('a malformed answer to a passkey is a failed try, and a server that was not reached has been told of', async () => {
  const options = { code: 200, result: { challenge: 'x' } }
  const { auth, http } = start({
    '/v1/login/options': options,
    '/v1/login/verification': { code: 200, result: { verified: 1 } },
  })
  expect(await auth.login('p1')).toMatchObject({ verified: false })
  expect(http.requests.at(-1)?.options.json).toEqual({
    id: 'p1',
    rawId: 'p1',
    response: { clientDataJSON: 'c', authenticatorData: undefined, signature: 's', userHandle: null },
    type: 'public-key',
  })
  expect(await start({}).auth.login('p1')).toBeUndefined()
})

test.each([
  ['an account with a history of its own', {}, true],
  ['one that takes it along', { formerIds: ['device'] }, false],
  ['one that the device goes on with', { id: 'device' }, false],
])('what was collected before the sign-in, hidden by %s: %s', async (_, facts, isHidden) => {
  const { signIn } = start({
    '/v1/user/emailLogin': { code: 200, result: { token: 'x', user: { ...user, ...facts } } },
  })
  expect(await signIn.isSomethingHidden()).toBe(false)
  await signIn.byCode(email, '123456')
  expect(await signIn.isSomethingHidden()).toBe(isHidden)
})

test('an answer without a user signs nobody in', async () => {
  const { signIn, provider } = start({ '/v1/user/emailLogin': { code: 200, result: { token: 'x', user: null } } })
  expect(await signIn.byCode(email, '123456')).toBe(false)
  expect(provider.signIn).not.toHaveBeenCalled()
})

test.each([
  [{ code: 400 }, false],
  [{ code: 429 }, undefined], // too many tries
  [{ code: -1 }, undefined], // in a tunnel
])('a password that the server answers with %j is wrong only when it says so', async (answer, isRight) => {
  expect(await start({ '/v1/user/passwordLogin': answer }).signIn.byPassword(email, 'abc123')).toBe(isRight)
})

test('passkeys that can’t be read stay as they were', async () => {
  const { http, auth } = start({})
  const updateUserPasskeys = vi.fn(async () => {})
  expect(await new AccountPasskeys(new AccountRepository(http), auth, { updateUserPasskeys }).refresh()).toBe(false)
  expect(updateUserPasskeys).not.toHaveBeenCalled()
})

test('a passkey that is removed while the list is on its way does not come back', async () => {
  let ids = ['old', 'new']
  const http = new FakeHttp((path, { params }) => {
    if (path.endsWith('/delete')) ids = ids.filter((id) => id !== params?.id)
    return { code: 200, result: { records: ids.map((id) => ({ id })) } }
  })
  const updateUserPasskeys = vi.fn(async () => {})
  const passkeys = new AccountPasskeys(new AccountRepository(http), start({}).auth, { updateUserPasskeys })
  duringNext(http, 'request', () => passkeys.remove('old'))
  await passkeys.refresh()
  expect(updateUserPasskeys).toHaveBeenLastCalledWith([expect.objectContaining({ id: 'new' })])
})

test('the server learns a password only as its digest', async () => {
  const { signIn, http } = start({ '/v1/user/passwordLogin': opened })
  await signIn.byPassword(email, 'abc123')
  expect(http.requests[0]?.options.form).toEqual({ email, password: 'e99a18c428cb38d5f260853678922e03' })
})

describe('a sign-out', () => {
  const leave = (answer: ResultData, sendAll = async () => true) => {
    const user = { signOut: vi.fn(async () => {}) }
    const clock = new FakeClock()
    const phone = { sendWhatWaits: sendAll, forgetLearner: () => async () => {} }
    return {
      user,
      clock,
      account: new SignOut(phone, new AccountRepository(new FakeHttp(() => answer)), user, clock),
    }
  }

  test.each([
    [{ code: 200 }, undefined, 1],
    [{ code: -1 }, undefined, 1],
    [{ code: 400, message: 'Not now' }, 'Not now', 0],
  ])('that the server answers with %j', async (answer, refusal, count) => {
    const { user, account } = leave(answer)
    expect(await account.signOut()).toBe(refusal)
    expect(user.signOut).toHaveBeenCalledTimes(count)
  })

  test('does not wait for a silent network for ever', async () => {
    const { account, clock } = leave({ code: 200 }, () => new Promise(() => {}))
    const isSent = account.sendWhatWaits()
    await clock.advance(30_000)
    expect(await isSent).toBe(false)
  })
})
