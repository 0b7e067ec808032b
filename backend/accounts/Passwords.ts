import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import type { ApiDatabase } from '../ApiDatabase'
import { Turns } from '../Turns'
import type { Account } from './Accounts'
import { Tries } from './Tries'

const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }
const length = 32

/** Node reads files in the same four threads, for which everybody waits. */
const turns = new Turns({ most: 2, mostOfOne: 1, mostWaiting: 50 })

const derive = (password: string, salt: Buffer) =>
  turns.take(
    () =>
      new Promise<Buffer>((resolve, reject) =>
        scrypt(password, salt, length, cost, (error, key) => (error ? reject(error) : resolve(key))),
      ),
  )

/** What is kept of a password is a slow digest with a salt of its own: nobody gets it back from the database. */
export class Passwords {
  readonly #tries: Tries

  constructor(private readonly db: ApiDatabase) {
    this.#tries = new Tries(db, { name: 'password', most: 10, mostOfAll: 100, periodMs: 15 * 60_000 })
  }

  async set({ id }: Account, password: string): Promise<void> {
    const salt = randomBytes(16)
    const sealed = [salt, await derive(password, salt)].map((part) => part.toString('base64')).join(' ')
    await this.db.sql`
      insert into passwords ${this.db.sql({ accountId: id, sealed })} on conflict (account_id) do update set sealed = excluded.sealed`
  }

  async has(account: Account): Promise<boolean> {
    return (await this.#sealed(account)) !== undefined
  }

  /** Nobody is told while somebody tries too often. */
  async isRight(account: Account, password: string, network?: string): Promise<boolean | undefined> {
    const sealed = await this.#sealed(account)
    if (!sealed) return false
    if (!(await this.#tries.take(account.id, network))) return undefined
    const [salt, key] = sealed.split(' ').map((part) => Buffer.from(part, 'base64')) as [Buffer, Buffer]
    const isRight = timingSafeEqual(await derive(password, salt), key)
    if (isRight) await this.#tries.forget(account.id, network)
    return isRight
  }

  async #sealed({ id }: Account): Promise<string | undefined> {
    const [found] = await this.db.sql<{ sealed: string }[]>`select sealed from passwords where account_id = ${id}`
    return found?.sealed
  }
}
