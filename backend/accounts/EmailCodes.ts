import { randomInt } from 'node:crypto'
import type { ApiDatabase } from '../ApiDatabase'
import type { Mail } from './Mail'
import { Tries } from './Tries'

const minuteMs = 60_000
const validMs = 10 * minuteMs

/** How many digits a code has: so many that the tries of strangers needn't count against the one who got it. */
export const codeLength = 8

/** By the language that the app asks in. */
const letters: Readonly<Record<string, (code: string) => readonly [subject: string, text: string]>> = {
  en: (code) => [
    `${code} is your Tavrino code`,
    `Your code for Tavrino is ${code}. It is valid for 10 minutes.\n\nIf you didn't ask for it, you needn't do anything. Never give it to anybody.`,
  ],
  zh_CN: (code) => [
    `Tavrino 验证码：${code}`,
    `你的 Tavrino 验证码是 ${code}，10 分钟内有效。\n\n如果不是你本人操作，请忽略这封邮件，也不要把验证码告诉任何人。`,
  ],
  zh_TW: (code) => [
    `Tavrino 驗證碼：${code}`,
    `你的 Tavrino 驗證碼是 ${code}，10 分鐘內有效。\n\n如果不是你本人操作，請忽略這封郵件，也不要把驗證碼告訴任何人。`,
  ],
}
const inEnglish = letters.en as (typeof letters)[string]

/** The codes that prove an e-mail address. */
export class EmailCodes {
  readonly #sent: Tries
  /**
   * By network: those that nobody has used yet. A whole school or a whole city may ask from one, and does use them, but nobody
   * writes to strangers.
   */
  readonly #sentFor: Tries
  readonly #tried: Tries

  constructor(
    private readonly db: ApiDatabase,
    private readonly mail: Pick<Mail, 'send'>,
    private readonly clock: { now(): number } = Date,
  ) {
    const [hourMs, dayMs] = [60 * minuteMs, 24 * 60 * minuteMs]
    this.#sent = new Tries(db, { name: 'code to', most: 10, mostOfAll: 100, periodMs: hourMs }, clock)
    this.#sentFor = new Tries(db, { name: 'code for', most: 300, periodMs: hourMs }, clock)
    this.#tried = new Tries(db, { name: 'code of', most: 50, mostOfAll: 5000, periodMs: dayMs }, clock)
  }

  /**
   * False when somebody asks too often. Fails when the e-mail can't be sent.
   *
   * @param network where the question comes from, if that is known.
   */
  async send(email: string, language = '', network?: string): Promise<boolean> {
    if (network && !(await this.#sentFor.take(network))) return false
    if (!(await this.#sent.take(email, network))) return false
    const [subject, text] = (letters[language] ?? inEnglish)(await this.#codeFor(email))
    await this.mail.send({ to: email, subject, text })
    return true
  }

  /** Each code serves once. */
  async redeem(email: string, text: string, network?: string): Promise<boolean> {
    const valid = this.db.sql`email = ${email} and valid_until > ${new Date(this.clock.now())}`
    const [code] = await this.db.sql`select from email_codes where ${valid}`
    if (!code || !(await this.#tried.take(email, network))) return false
    const [used] = await this.db.sql`delete from email_codes where ${valid} and code = ${text} returning email`
    if (!used) return false
    await this.#tried.forget(email, network)
    if (network) await this.#sentFor.giveBack(network, await this.#sent.forget(email, network))
    return true
  }

  /** A fresh one is sent again: e-mails may overtake each other. */
  async #codeFor(email: string): Promise<string> {
    const now = this.clock.now()
    await this.db.sql`delete from email_codes where valid_until <= ${new Date(now + validMs / 2)} and email = ${email}`
    await this.db.sql`delete from email_codes where valid_until <= ${new Date(now)}`
    const fresh = String(randomInt(10 ** codeLength)).padStart(codeLength, '0')
    const [code] = await this.db.sql<{ code: string }[]>`
      insert into email_codes ${this.db.sql({ email, code: fresh, validUntil: new Date(now + validMs) })}
      on conflict (email) do update set code = email_codes.code returning code`
    return code?.code ?? fresh
  }
}
