import { randomInt } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { replaceFile } from '../replaceFile'

/** Without what looks alike, since some will type it. */
const letters = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'
const makeCode = () => Array.from({ length: 6 }, () => letters[randomInt(letters.length)]).join('')

/** The codes by which learners invite others, and who came by them, in one small file. */
export class Invitations {
  /** By account. */
  readonly #codes: Map<string, string>
  /** By the account that came: whose code it had. */
  readonly #hosts: Map<string, string>

  constructor(private readonly file: string) {
    const saved = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
    this.#codes = new Map(saved.codes)
    this.#hosts = new Map(saved.hosts)
  }

  codeOf(accountId: string): string {
    const known = this.#codes.get(accountId)
    if (known) return known
    const taken = new Set(this.#codes.values())
    let code = makeCode()
    while (taken.has(code)) code = makeCode()
    this.#codes.set(accountId, code)
    this.#save()
    return code
  }

  /** Counts a learner who came by a code: once, and nobody by their own. */
  accept(accountId: string, code: string) {
    const [host] = [...this.#codes].find(([, other]) => other === code.trim().toUpperCase()) ?? []
    if (!host || host === accountId || this.#hosts.has(accountId)) return
    this.#hosts.set(accountId, host)
    this.#save()
  }

  /** The accounts that came by the learner's code. */
  guestsOf(accountId: string): string[] {
    return [...this.#hosts].flatMap(([guest, host]) => (host === accountId ? [guest] : []))
  }

  /** All that an account had. Those whom it invited stay. */
  forget(accountId: string) {
    this.#codes.delete(accountId)
    this.#hosts.delete(accountId)
    this.#save()
  }

  #save() {
    replaceFile(this.file, JSON.stringify({ codes: [...this.#codes], hosts: [...this.#hosts] }))
  }
}
