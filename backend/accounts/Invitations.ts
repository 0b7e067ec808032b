import { randomInt } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { replaceFile } from '../replaceFile'

/** Without what looks alike, since some will type it. */
const letters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const makeCode = () => Array.from({ length: 6 }, () => letters[randomInt(letters.length)]).join('')

/** The codes by which learners invite others, and who came by them, in one small file. */
export class Invitations {
  /** Whose each code is. An account that has taken over another one has the codes of both. */
  readonly #codes: Map<string, string>
  /** By the account that came: whose code it had. */
  readonly #hosts: Map<string, string>

  constructor(private readonly file: string) {
    const saved = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
    this.#codes = new Map(saved.codes?.map(([accountId, code]: [string, string]) => [code, accountId]))
    this.#hosts = new Map(saved.hosts)
  }

  codeOf(accountId: string): string {
    const [known] = [...this.#codes].find(([, owner]) => owner === accountId) ?? []
    if (known) return known
    let code = makeCode()
    while (this.#codes.has(code)) code = makeCode()
    this.#codes.set(code, accountId)
    this.#save()
    return code
  }

  /** Counts a learner who came by a code: once, and nobody by their own. */
  accept(accountId: string, code: string) {
    const host = this.#codes.get(code.trim().toUpperCase())
    if (!host || host === accountId || this.#hosts.has(accountId)) return
    this.#hosts.set(accountId, host)
    this.#save()
  }

  /** The accounts that came by the learner's code. */
  guestsOf(accountId: string): string[] {
    return [...this.#hosts].flatMap(([guest, host]) => (host === accountId ? [guest] : []))
  }

  /** The codes that an account has given away lead to another one from now on. */
  moveInto(accountId: string, other: string) {
    for (const [code, owner] of this.#codes) if (owner === accountId) this.#codes.set(code, other)
    const host = this.#hosts.get(accountId)
    if (host && host !== other && !this.#hosts.has(other)) this.#hosts.set(other, host)
    this.#hosts.delete(accountId)
    this.#save()
  }

  /** All that an account had. Those whom it invited stay. */
  forget(accountId: string) {
    for (const [code, owner] of this.#codes) if (owner === accountId) this.#codes.delete(code)
    this.#hosts.delete(accountId)
    this.#save()
  }

  #save() {
    replaceFile(
      this.file,
      JSON.stringify({
        codes: [...this.#codes].map(([code, accountId]) => [accountId, code]),
        hosts: [...this.#hosts],
      }),
    )
  }
}
