import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import type { Account, Accounts } from './Accounts'
import { Tries } from './Tries'

const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }
const length = 32

const derive = (password: string, salt: Buffer) =>
  new Promise<Buffer>((resolve, reject) =>
    scrypt(password, salt, length, cost, (error, key) => (error ? reject(error) : resolve(key))),
  )

/** What is kept of a password is a slow digest with a salt of its own: nobody gets it back from the file. */
export class Passwords {
  readonly #tries = new Tries({ most: 10, mostOfAll: 100, periodMs: 15 * 60_000 })

  constructor(private readonly accounts: Accounts) {}

  async set(account: Account, password: string): Promise<void> {
    const salt = randomBytes(16)
    const sealed = [salt, await derive(password, salt)].map((part) => part.toString('base64')).join(' ')
    this.accounts.setPassword(account, sealed)
  }

  /** Nobody is told while somebody tries too often. */
  async isRight(account: Account, password: string, network?: string): Promise<boolean | undefined> {
    const sealed = this.accounts.passwordOf(account)
    if (!sealed) return false
    if (!this.#tries.take(account.id, network)) return undefined
    const [salt, key] = sealed.split(' ').map((part) => Buffer.from(part, 'base64')) as [Buffer, Buffer]
    const isRight = timingSafeEqual(await derive(password, salt), key)
    if (isRight) this.#tries.forget(account.id, network)
    return isRight
  }
}
