import { createHash } from 'node:crypto'
import { basename, extname } from 'node:path'
import type { ApiDatabase } from './ApiDatabase'
import { type Content, contentOf } from './files/FileStore'
import type { Files, StoredFile } from './files/Files'
import { Seals } from './Seals'

/** The leave to send one file. */
export interface Leave {
  /** Its name: the digest of its content, and its ending. */
  readonly key: string
  readonly expires: number
  /** Names the one who may, and is sealed. */
  readonly token: string
}

/** In place of an account, for files that are only sent to measure the way. */
export const measurement = 'measurement'
const dayMs = 24 * 60 * 60 * 1000
/** Nobody goes on with an upload after that. */
const keptPartsMs = 7 * dayMs
/** Until somebody owns it. */
const unwantedMs = dayMs / 24
const storedName = /^[0-9a-f]{64}(\.[a-z0-9]{1,8})?$/

const hashOf = (name: string) => name.replace(/\..*/, '')
const placeOf = (name: string) => `uploads/${name}`
const partsOf = (name: string, size: number) => `parts/${name}/${size}/`
const inTime = (ms: number) => ({ expiresAt: new Date(Date.now() + ms) })

/** The files that learners sent, each named by its content, so that the same one is kept once, for all who sent it. */
export class Uploads {
  readonly #seals: Seals
  /** The files that are just being joined. */
  readonly #joining = new Map<string, Promise<boolean>>()

  constructor(
    private readonly db: ApiDatabase,
    private readonly files: Files,
  ) {
    this.#seals = new Seals(db, 'uploads')
  }

  /** The name under which the file is kept. */
  async save(account: string, originalName: string, bytes: Uint8Array): Promise<string> {
    const ending = extname(originalName).toLowerCase()
    const hash = createHash('sha256').update(bytes).digest('hex')
    const name = hash + (/^\.[a-z0-9]{1,8}$/.test(ending) ? ending : '')
    // Its last owner may give it up meanwhile.
    while (!(await this.own(account, name))) await this.files.put(placeOf(name), contentOf(bytes), inTime(unwantedMs))
    return name
  }

  open(name: string): Promise<StoredFile | undefined> {
    return this.files.find(placeOf(name))
  }

  /** False when there is no such file. An account may have become another one while its film was on its way. */
  own(account: string, name: string): Promise<boolean> {
    return this.db.transaction(async () => {
      const { sql } = this.db
      // The account comes first, as it does when it is deleted.
      const [owner] = await sql<{ id: string }[]>`
        select id from accounts where id = ${account}
          or id = (select account_id from former_accounts where id = ${account}) for key share`
      if (!owner) throw new Error('The account of this upload is gone')
      const found = await sql`update files set expires_at = null where name = ${placeOf(name)} returning name`
      if (found.length === 0) return false
      await sql`
        insert into upload_owners ${sql({ name: placeOf(name), accountId: owner.id })} on conflict do nothing`
      return true
    })
  }

  /** The account needs it no more. It goes with its last owner. */
  async release(account: string, name: string) {
    await this.db.sql`delete from upload_owners where name = ${placeOf(name)} and account_id = ${account}`
  }

  /** What is only there for a while, since it was sent to measure the way, doesn't count. */
  async find(hash: string): Promise<string | undefined> {
    if (!storedName.test(hash)) return undefined
    const [first, last] = [placeOf(hash), placeOf(`${hash}.~`)]
    const [found] = await this.db.sql<{ name: string }[]>`
      select name from files where name between ${first} and ${last} and expires_at is null`
    return found?.name.replace(placeOf(''), '')
  }

  /** Nothing for a name that no file can have. */
  async allow(account: string, hash: string, ending: string): Promise<Leave | undefined> {
    const key = ending ? `${hash}.${ending}` : hash
    if (!storedName.test(key)) return undefined
    const expires = Date.now() + dayMs
    return { key, expires, token: `${account}.${await this.#seals.seal(`${account} ${key} ${expires}`)}` }
  }

  async isAllowed(leave: Leave): Promise<boolean> {
    return (await this.#senderOf(leave)) !== undefined
  }

  /** The account that got the leave, while it is good. */
  async #senderOf({ key, expires, token }: Leave): Promise<string | undefined> {
    const [account = '', seal = ''] = token.split('.')
    const isRight = expires > Date.now() && (await this.#seals.isRight(`${account} ${key} ${expires}`, seal))
    return isRight ? account : undefined
  }

  /** The parts of a file that have arrived, numbered from 1. Parts of another size don't fit. */
  async listParts(key: string, size: number): Promise<number[]> {
    const found = await this.files.list(partsOf(key, size))
    return found.map(({ name }) => Number(basename(name)))
  }

  savePart(key: string, size: number, number: number, content: Content): Promise<void> {
    return this.files.put(partsOf(key, size) + number, content, inTime(keptPartsMs))
  }

  async removeParts(key: string, size: number) {
    await this.files.remove(await this.files.list(partsOf(key, size)))
  }

  /**
   * Joins the parts. False when they aren't the file that was announced: then they have to be sent again. A phone that lost the
   * network asks once more, perhaps while they are still being joined.
   */
  async join(leave: Leave, size: number, count: number): Promise<boolean> {
    const { key } = leave
    const account = await this.#senderOf(leave)
    if (!account) return false
    const joining = this.#joining.get(key) ?? this.#join(key, size, count).finally(() => this.#joining.delete(key))
    this.#joining.set(key, joining)
    return (await joining) && (account === measurement || this.own(account, key))
  }

  async #join(key: string, size: number, count: number): Promise<boolean> {
    if (await this.open(key)) {
      await this.removeParts(key, size)
      return true
    }
    const found = new Map(
      (await this.files.list(partsOf(key, size))).map((part) => [Number(basename(part.name)), part]),
    )
    const parts = Array.from({ length: count }, (_, index) => found.get(index + 1))
    if (!parts.every((part) => part !== undefined)) return false
    const hash = createHash('sha256')
    let isDamaged = false
    const stream = async function* () {
      for (const part of parts)
        for await (const piece of await part.read()) {
          hash.update(piece)
          yield piece
        }
      isDamaged = hash.digest('hex') !== hashOf(key)
      if (isDamaged) throw new Error('These are the parts of another file')
    }
    try {
      const whole = { size: parts.reduce((sum, part) => sum + part.size, 0), stream }
      await this.files.put(placeOf(key), whole, inTime(unwantedMs))
    } catch (error) {
      if (!isDamaged) throw error
    }
    await this.removeParts(key, size)
    return !isDamaged
  }
}
