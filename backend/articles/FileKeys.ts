import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { ApiDatabase } from '../ApiDatabase'

/**
 * Makes the addresses of an article's files a learner's own, so that nobody else can use them, nor that learner once the
 * article is no longer shared. They never change: by its address, a phone knows what it has already.
 */
export class FileKeys {
  #secret: string | undefined

  constructor(private readonly db: ApiDatabase) {}

  async make(accountId: string, articleId: string): Promise<string> {
    this.#secret ??= await this.#readSecret()
    const seal = createHmac('sha256', this.#secret).update(`${accountId} ${articleId}`).digest('base64url')
    return `${accountId}.${seal}`
  }

  /** The id of the account that got this key for this article. */
  async readerOf(articleId: string, key: string): Promise<string | undefined> {
    const accountId = key.slice(0, key.lastIndexOf('.'))
    const [given, right] = [Buffer.from(key), Buffer.from(await this.make(accountId, articleId))]
    return given.length === right.length && timingSafeEqual(given, right) ? accountId : undefined
  }

  async #readSecret(): Promise<string> {
    const { sql } = this.db
    const fresh = { name: 'article files', value: randomBytes(32).toString('base64') }
    const [known] = await sql<[{ value: string }]>`
      insert into secrets ${sql(fresh)} on conflict (name) do update set value = secrets.value returning value`
    return known.value
  }
}
