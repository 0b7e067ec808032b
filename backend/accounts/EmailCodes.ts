import { randomInt } from 'node:crypto'
import type { Mail } from './Mail'
import { Tries } from './Tries'

const minuteMs = 60_000
const validMs = 10 * minuteMs

/** How many digits a code has: so many that the tries of strangers needn't count against the one who got it. */
export const codeLength = 8

interface Code {
  readonly text: string
  readonly validUntil: number
}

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

/** The codes that prove an e-mail address. They live in memory: after a restart, learners ask for a new one. */
export class EmailCodes {
  readonly #codes = new Map<string, Code>()
  readonly #sent: Tries
  /** A whole school may ask from one network, but nobody writes to the whole world. */
  readonly #sentFor: Tries
  readonly #tried: Tries

  constructor(
    private readonly mail: Pick<Mail, 'send'>,
    private readonly clock: { now(): number } = Date,
  ) {
    this.#sent = new Tries({ most: 10, mostOfAll: 100, periodMs: 60 * minuteMs }, clock)
    this.#sentFor = new Tries({ most: 200, periodMs: 60 * minuteMs }, clock)
    this.#tried = new Tries({ most: 50, mostOfAll: 5000, periodMs: 24 * 60 * minuteMs }, clock)
  }

  /**
   * False when somebody asks too often. Fails when the e-mail can't be sent.
   *
   * @param network where the question comes from, if that is known.
   */
  async send(email: string, language = '', network?: string): Promise<boolean> {
    if (network && !this.#sentFor.take(network)) return false
    if (!this.#sent.take(email, network)) return false
    const [subject, text] = (letters[language] ?? inEnglish)(this.#codeFor(email))
    await this.mail.send({ to: email, subject, text })
    return true
  }

  /** Each code serves once. */
  redeem(email: string, text: string, network?: string): boolean {
    const code = this.#codes.get(email)
    if (!code || code.validUntil <= this.clock.now() || !this.#tried.take(email, network)) return false
    if (code.text !== text) return false
    this.#codes.delete(email)
    this.#tried.forget(email, network)
    return true
  }

  /** A fresh one is sent again: e-mails may overtake each other. */
  #codeFor(email: string): string {
    const now = this.clock.now()
    for (const [other, { validUntil }] of this.#codes) if (validUntil <= now) this.#codes.delete(other)
    const known = this.#codes.get(email)
    if (known && known.validUntil - now > validMs / 2) return known.text
    const text = String(randomInt(10 ** codeLength)).padStart(codeLength, '0')
    this.#codes.set(email, { text, validUntil: now + validMs })
    return text
  }
}
