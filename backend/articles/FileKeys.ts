import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { replaceFile } from '../replaceFile'

/**
 * Makes the addresses of an article's files a learner's own, so that nobody else can use them, nor that learner once the
 * article is no longer shared. They never change: by its address, a phone knows what it has already.
 */
export class FileKeys {
  readonly #secret: Uint8Array

  constructor(file: string) {
    if (!existsSync(file)) replaceFile(file, randomBytes(32), { mode: 0o600 })
    this.#secret = readFileSync(file)
  }

  make(accountId: string, articleId: string): string {
    const seal = createHmac('sha256', this.#secret).update(`${accountId} ${articleId}`).digest('base64url')
    return `${accountId}.${seal}`
  }

  /** The id of the account that got this key for this article. */
  readerOf(articleId: string, key: string): string | undefined {
    const accountId = key.slice(0, key.lastIndexOf('.'))
    const [given, right] = [Buffer.from(key), Buffer.from(this.make(accountId, articleId))]
    return given.length === right.length && timingSafeEqual(given, right) ? accountId : undefined
  }
}
