import type { ApiDatabase } from '../ApiDatabase'
import { Seals } from '../Seals'

/**
 * Makes the addresses of an article's files a learner's own, so that nobody else can use them, nor that learner once the
 * article is no longer shared. They never change: by its address, a phone knows what it has already.
 */
export class FileKeys {
  readonly #seals: Seals

  constructor(db: ApiDatabase) {
    this.#seals = new Seals(db, 'article files')
  }

  async make(accountId: string, articleId: string): Promise<string> {
    return `${accountId}.${await this.#seals.seal(`${accountId} ${articleId}`)}`
  }

  /** The id of the account that got this key for this article. */
  async readerOf(articleId: string, key: string): Promise<string | undefined> {
    const [accountId = '', seal = ''] = key.split('.')
    return (await this.#seals.isRight(`${accountId} ${articleId}`, seal)) ? accountId : undefined
  }
}
