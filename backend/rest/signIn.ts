/*
 * Signs learners in by e-mailed code, password or passkey, and lets them reset a password and
 * manage their passkeys. Forms are read by schemas that bring addresses into one spelling, then
 * the proof is checked, and only then does openAccount make the answer. Proofs by code and
 * password are checked with the caller's network. Passkeys take two calls, options first and
 * verification after, and a failed check there is answered as not verified instead of as an error.
 */
import type { AuthenticationResponseJSON, RegistrationResponseJSON } from '@simplewebauthn/server'
import { type Context, Hono } from 'hono'
import { email, maxLength, nullish, pipe, string, toLowerCase, trim } from 'valibot'
import { jsonObject, read, record } from '#/base/schema'
import type { Account } from '../accounts/Accounts'
import { codeLength } from '../accounts/EmailCodes'
import { describePasskey, openAccount, waysToSignIn } from '../accounts/openAccount'
import { answer, type Env, needsAccount, readBody, refuse } from '../answers'
import { networkOf } from '../asking'
import { settings } from '../settings'

/** Shown to learners as they are, by the language that the app asks in. */
const texts = {
  address: { en: 'This e-mail address is not valid.', zh_CN: '邮箱地址无效', zh_TW: '電子郵件地址無效' },
  code: { en: 'The code is wrong or has expired.', zh_CN: '验证码错误或已过期', zh_TW: '驗證碼錯誤或已過期' },
  tooOften: {
    en: 'Too many codes. Please try again in an hour.',
    zh_CN: '获取验证码过于频繁，请一小时后再试',
    zh_TW: '取得驗證碼過於頻繁，請一小時後再試',
  },
  unsent: {
    en: 'The e-mail could not be sent. Please try again later.',
    zh_CN: '邮件发送失败，请稍后重试',
    zh_TW: '郵件傳送失敗，請稍後再試',
  },
} as const

/**
 * The whole header serves as the key, so only exactly "en", "zh_CN" or "zh_TW" finds its text. A
 * browser's "zh-CN,zh;q=0.9" matches none and gets English.
 */
const languageOf = (c: Context) => c.req.header('accept-language') ?? ''
const refuseWith = (c: Context, code: number, text: keyof typeof texts) =>
  refuse(c, code, texts[text][languageOf(c) as 'en'] ?? texts[text].en)

const address = pipe(string(), trim(), toLowerCase(), maxLength(254), email())
/**
 * Passwords are trimmed too, both when they are set and when they are tried, so the two stay
 * comparable. An empty text passes.
 */
const textForm = pipe(string(), trim(), maxLength(200))
const addressSchema = record({ email: address })
const codeSchema = record({ email: address, code: textForm })
const passwordSchema = record({ email: address, password: textForm })
const newPasswordSchema = record({ email: address, password: textForm, code: textForm })
const nameSchema = record({ username: textForm })
const passkeyWishSchema = record({ rawId: nullish(textForm) })

/** The page's own address, of which passkeys are a part. Never what the caller says of itself. */
const siteOf = (c: Context<Env>) => ({
  origin: settings.TAVRINO_DOMAIN ? `https://${settings.TAVRINO_DOMAIN}` : c.var.origin,
})

/**
 * Gives undefined when the code is on its way, otherwise the refusal to send back. A falsy result
 * of send means too many codes (429), while a throw means the mail failed (503).
 */
async function sendCode(c: Context<Env>, email: string): Promise<Response | undefined> {
  try {
    return (await c.var.codes.send(email, languageOf(c), networkOf(c.req.raw)))
      ? undefined
      : refuseWith(c, 429, 'tooOften')
  } catch (error) {
    console.error('A code could not be sent:', error)
    return refuseWith(c, 503, 'unsent')
  }
}

/** Who holds the device at the moment. */
const presentAccount = (c: Context<Env>) => c.var.accounts.signedIn(c.req.header('token') ?? '')

const rawIdsOf = async (c: Context<Env>, account: Account) => (await c.var.passkeys.of(account)).map(({ id }) => id)

/** The ways into an account: a code by e-mail, a password, a passkey. */
export const signIn = new Hono<Env>()
  .post('/v2/user/checkLoginType', async (c) => {
    const wish = read(addressSchema, await c.req.parseBody())
    if (!wish.ok) return refuseWith(c, 400, 'address')
    const { email } = wish.value
    const account = await c.var.accounts.findByEmail(email)
    // An unknown address is treated like an account that has only the code. String joins the ways
    // with commas, so "email" matches only when it stands alone; with a second way the text is
    // longer and no code is sent.
    const ways = account ? await waysToSignIn(c, account) : ['email']
    // Where a code is the only way, the app waits for it at once.
    const refusal = String(ways) === 'email' && (await sendCode(c, email))
    if (refusal) return refusal
    return answer(c, { type: ways.join(), rawIds: account ? await rawIdsOf(c, account) : [], codeLength })
  })
  .post('/v1/user/sendEmailCode', async (c) => {
    const wish = read(addressSchema, await c.req.parseBody())
    if (!wish.ok) return refuseWith(c, 400, 'address')
    return (await sendCode(c, wish.value.email)) ?? answer(c, { codeLength })
  })
  .post('/v1/user/emailLogin', async (c) => {
    const proof = read(codeSchema, await c.req.parseBody())
    // The code is redeemed only when the form is readable, and both failures get the same text.
    if (!proof.ok || !(await c.var.codes.redeem(proof.value.email, proof.value.code, networkOf(c.req.raw))))
      return refuseWith(c, 400, 'code')
    // Who holds the device is found out first, because ofEmail takes that account into
    // consideration. isTakenOver is true only if the address ends up with that same account;
    // without anybody present, the id is compared with undefined and it is false.
    const present = await presentAccount(c)
    const account = await c.var.accounts.ofEmail(proof.value.email, present)
    return answer(c, await openAccount(c, account, { isTakenOver: account.id === present?.id }))
  })
  .post('/v1/user/passwordLogin', async (c) => {
    const proof = read(passwordSchema, await c.req.parseBody())
    const account = proof.ok && (await c.var.accounts.findByEmail(proof.value.email))
    // An unreadable form and an unknown address get the words of a wrong password.
    if (!account) return refuse(c, 400, 'The password is wrong.')
    const isRight = await c.var.passwords.isRight(account, proof.value.password, networkOf(c.req.raw))
    if (isRight) return answer(c, await openAccount(c, account))
    // isRight has three results: true opens the account, false is a wrong password, and anything
    // else means too many tries.
    return isRight === false ? refuse(c, 400, 'The password is wrong.') : refuse(c, 429, 'Too many tries.')
  })
  .post('/v1/user/reset/password', needsAccount, async (c) => {
    const { account, accounts, codes, hosted, passwords } = c.var
    const wish = read(newPasswordSchema, await c.req.parseBody())
    // The code must be for the account's own address. An account without one never matches, and a
    // mismatch ends here, before a code is redeemed.
    if (!wish.ok || wish.value.email !== account.email) return refuseWith(c, 400, 'code')
    if (!(await codes.redeem(account.email, wish.value.code, networkOf(c.req.raw)))) return refuseWith(c, 400, 'code')
    await passwords.set(account, wish.value.password)
    // Whoever knows the old one is out, wherever they are signed in.
    await accounts.signOutOthers(account, c.req.header('token') ?? '')
    // The password is already changed at this point, so a failure here is logged and the learner
    // still gets a success.
    await hosted.endSessions(account.id).catch((error) => console.error('Sessions of the data go on:', error))
    return answer(c, true)
  })

  .post('/v1/user/checkname', async (c) => {
    const wish = read(nameSchema, await c.req.parseBody())
    const account = wish.ok && (await c.var.accounts.findByName(wish.value.username))
    // An unreadable or unknown name is answered with null, not with an error.
    return answer(c, account ? { rawIds: await rawIdsOf(c, account) } : null)
  })
  .get('/v1/user/passkey/list', needsAccount, async (c) => {
    const { account, passkeys } = c.var
    return answer(c, { records: (await passkeys.of(account)).map(describePasskey(account)) })
  })
  .get('/v1/user/passkey/delete', needsAccount, async (c) => {
    await c.var.passkeys.remove(c.var.account, c.req.query('id') ?? '')
    return answer(c)
  })
  .post('/v2/register/options', needsAccount, async (c) => {
    // A passkey belongs to somebody who can be told apart from other people on this device.
    if (!c.var.account.username) return refuse(c, 403, 'Only for an account with a name.')
    return answer(c, await c.var.passkeys.offer(c.var.account, siteOf(c)))
  })
  .post('/v2/register/verification', needsAccount, async (c) => {
    const response = await readPasskeyAnswer<RegistrationResponseJSON>(c)
    // Header values can't carry every character, so the name comes percent-encoded: "Pixel%207"
    // becomes "Pixel 7".
    const name = decodeURIComponent(c.req.header('model') ?? '')
    const verified = await orNothing(response && c.var.passkeys.add(c.var.account, response, siteOf(c), name))
    return answer(c, { verified: verified ?? false, rawId: response?.rawId ?? null })
  })
  .post('/v1/login/options', async (c) => {
    // A call without readable JSON counts as an empty wish, so the passkeys are asked for without
    // a rawId. A null rawId is turned into undefined as well.
    const wish = read(passkeyWishSchema, await c.req.json().catch(() => ({})))
    return wish.ok
      ? answer(c, await c.var.passkeys.ask(siteOf(c), wish.value.rawId ?? undefined))
      : refuse(c, 400, wish.error)
  })
  .post('/v1/login/verification', async (c) => {
    const response = await readPasskeyAnswer<AuthenticationResponseJSON>(c)
    const account = await orNothing(response && c.var.passkeys.open(response, siteOf(c)))
    // An unreadable answer and a refused passkey both arrive here as undefined, and the app gets
    // the usual fields with nothing in them.
    if (!account) return answer(c, { verified: false, token: '', user: null })
    return answer(c, { verified: true, rawId: response?.rawId, ...(await openAccount(c, account)) })
  })

/**
 * Declared below the routes that need it, which works because it is read only when a request
 * comes, long after the module has loaded.
 */
const passkeyAnswerSchema = record({ id: string(), rawId: string(), type: string(), response: jsonObject })

async function readPasskeyAnswer<Answer>(c: Context<Env>): Promise<Answer | undefined> {
  const response = await readBody(c, passkeyAnswerSchema)
  // The library's types demand clientExtensionResults, which the schema doesn't ask for, so an
  // empty object stands in. Answer is merely a cast: beyond the four fields of the schema, the
  // real check is left to the passkeys.
  return response && ({ clientExtensionResults: {}, ...response } as Answer)
}

/** What is malformed, forged or too old makes the check throw. */
async function orNothing<Result>(check: Promise<Result> | undefined): Promise<Result | undefined> {
  try {
    // The await has to stay inside the try, since a promise returned as it is would reject past
    // the catch. Without a check, undefined comes back and nothing is logged.
    return await check
  } catch (error) {
    console.warn('A passkey was refused:', error instanceof Error ? error.message : error)
    return undefined
  }
}
