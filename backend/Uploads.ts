import { createHash, createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import { createReadStream, createWriteStream, existsSync, mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import { rename, rm, writeFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { Journal } from './Journal'
import { replaceFile } from './replaceFile'

/** The leave to send one file. */
export interface Leave {
  /** Its name: the digest of its content, and its ending. */
  readonly key: string
  readonly expires: number
  readonly token: string
}

/** One line of the journal: a file becomes an account's, or is given up by it. */
interface Line {
  readonly account: string
  readonly file: string
  readonly isGone?: boolean
}

const unfinished = '.parts'
/** In place of an account, for files that were only sent to measure the way. */
export const measurement = 'measurement'
/** Nobody goes on with an upload after that. */
const keptMs = 7 * 24 * 60 * 60 * 1000
const leaveMs = 24 * 60 * 60 * 1000
const storedName = /^[0-9a-f]{64}(\.[a-z0-9]{1,8})?$/

/** The files that learners sent, each named by its content, so that the same one is kept once, for all who sent it. */
export class Uploads {
  readonly #secret = randomBytes(32)
  readonly #journal: Journal<Line>
  /** The accounts that have a file. */
  readonly #owners = new Map<string, Set<string>>()
  /** The files that are just being joined. */
  readonly #joining = new Map<string, Promise<boolean>>()

  constructor(readonly folder: string) {
    mkdirSync(join(folder, unfinished), { recursive: true })
    const oldest = Date.now() - keptMs
    for (const name of readdirSync(join(folder, unfinished)))
      if (statSync(join(folder, unfinished, name)).mtimeMs < oldest)
        rmSync(join(folder, unfinished, name), { recursive: true })
    this.#journal = new Journal(join(folder, '.owners.jsonl'))
    for (const line of this.#journal.read()) this.#take(line)
  }

  /** The name under which the file is kept. */
  save(account: string, originalName: string, bytes: Uint8Array): string {
    const ending = extname(originalName).toLowerCase()
    const hash = createHash('sha256').update(bytes).digest('hex')
    const name = hash + (/^\.[a-z0-9]{1,8}$/.test(ending) ? ending : '')
    const file = join(this.folder, name)
    if (!existsSync(file)) replaceFile(file, bytes)
    this.own(account, name)
    return name
  }

  own(account: string, file: string) {
    if (!this.#owners.get(file)?.has(account)) this.#note({ account, file })
  }

  /** The account needs it no more. It goes with its last owner. */
  release(account: string, file: string) {
    if (!this.#owners.get(file)?.has(account)) return
    this.#note({ account, file, isGone: true })
    if (!this.#owners.has(file)) rmSync(join(this.folder, file), { force: true })
  }

  /** All that an account had. */
  forget(account: string): Promise<void> {
    for (const file of this.#filesOf(account)) this.release(account, file)
    return this.#journal.forget(account)
  }

  /** All that one account has becomes another's. */
  moveInto(account: string, other: string) {
    for (const file of this.#filesOf(account)) this.own(other, file)
    return this.forget(account)
  }

  find(hash: string): string | undefined {
    const isStored = (name: string) => storedName.test(name) && !name.endsWith('.new')
    return readdirSync(this.folder).find((name) => isStored(name) && name.replace(/\..*/, '') === hash)
  }

  /** Makes room for the next measurement. A file that is still on its way stays. */
  removeMeasured() {
    for (const file of this.#filesOf(measurement))
      if (existsSync(join(this.folder, file))) this.release(measurement, file)
  }

  /** Nothing for a name that no file can have. */
  allow(account: string, hash: string, ending: string): Leave | undefined {
    const key = ending ? `${hash}.${ending}` : hash
    if (!storedName.test(key)) return undefined
    this.own(account, key)
    const expires = Date.now() + leaveMs
    return { key, expires, token: this.#sign(key, expires) }
  }

  isAllowed({ key, expires, token }: Leave): boolean {
    const [given, right] = [Buffer.from(token), Buffer.from(this.#sign(key, expires))]
    return (
      storedName.test(key) && expires > Date.now() && given.length === right.length && timingSafeEqual(given, right)
    )
  }

  /** The parts of a file that have arrived, numbered from 1. Parts of another size don't fit. */
  listParts(key: string, size: number): number[] {
    const folder = this.#partsFolder(key, size)
    return existsSync(folder)
      ? readdirSync(folder)
          .filter((name) => /^\d+$/.test(name))
          .map(Number)
      : []
  }

  async savePart(key: string, size: number, number: number, data: Uint8Array) {
    const folder = this.#partsFolder(key, size)
    mkdirSync(folder, { recursive: true })
    const file = join(folder, String(number))
    const fresh = `${file}.${randomUUID()}` // the app sends a part again when it has waited for too long
    await writeFile(fresh, data)
    await rename(fresh, file) // half a part doesn't count
  }

  removeParts(key: string, size: number) {
    return rm(this.#partsFolder(key, size), { recursive: true, force: true })
  }

  /**
   * Joins the parts. False when they aren't the file that was announced: then they have to be sent again. A phone that lost the
   * network asks once more, perhaps while they are still being joined.
   */
  join(key: string, size: number, count: number): Promise<boolean> {
    const joining = this.#joining.get(key) ?? this.#join(key, size, count).finally(() => this.#joining.delete(key))
    this.#joining.set(key, joining)
    return joining
  }

  async #join(key: string, size: number, count: number): Promise<boolean> {
    const folder = this.#partsFolder(key, size)
    const parts = Array.from({ length: count }, (_, index) => join(folder, String(index + 1)))
    const file = join(this.folder, key)
    if (existsSync(file)) {
      await this.removeParts(key, size)
      return true
    }
    const hash = createHash('sha256')
    if (!parts.every((part) => existsSync(part))) return false
    const read = async function* () {
      for (const part of parts)
        for await (const piece of createReadStream(part)) {
          hash.update(piece)
          yield piece
        }
    }
    await pipeline(read, createWriteStream(`${file}.new`))
    const isRight = hash.digest('hex') === key.replace(/\..*/, '')
    await (isRight ? rename(`${file}.new`, file) : rm(`${file}.new`))
    await this.removeParts(key, size)
    return isRight
  }

  #filesOf(account: string): string[] {
    return [...this.#owners].flatMap(([file, owners]) => (owners.has(account) ? file : []))
  }

  #note(line: Line) {
    this.#journal.add(line)
    this.#take(line)
  }

  #take({ account, file, isGone }: Line) {
    const owners = this.#owners.get(file) ?? new Set()
    if (isGone) owners.delete(account)
    else owners.add(account)
    if (owners.size > 0) this.#owners.set(file, owners)
    else this.#owners.delete(file)
  }

  #partsFolder(key: string, size: number) {
    return join(this.folder, unfinished, `${key}-${size}`)
  }

  #sign(key: string, expires: number) {
    return createHmac('sha256', this.#secret).update(`${key} ${expires}`).digest('base64url')
  }
}
