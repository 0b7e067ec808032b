import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { UserSentenceBook } from '#/data/synced/models/UserSentenceBook'
import { UserSentenceBookSentence } from '#/data/synced/models/UserSentenceBookSentence'
import type { Query } from '#/data/synced/Query'
import { type RepositoryPolicy, RepositoryService } from '#/data/synced/RepositoryService'
import { usualSentenceDescription, usualSentenceName } from '#/model/books/bookTexts'
import { CollectionRepository, type NewCollection } from '#/model/collections/CollectionRepository'
import type { SentenceSource } from './SentenceSource'

export type { UserSentenceBook, UserSentenceBookSentence }

/** A sentence that isn't kept yet. */
export interface NewSentence extends SentenceSource {
  readonly sentence: string
  readonly translation?: string
}

type Where = Query<UserSentenceBookSentence>['where']
type OnKept = (sentences: readonly UserSentenceBookSentence[]) => void

/** The learner's sentence books, which are called folders on the screen, and the sentences in them. */
export class UserSentenceBookRepository extends CollectionRepository<typeof UserSentenceBook, UserSentenceBook> {
  static make = ({ get }: Services) => new UserSentenceBookRepository(get(RepositoryService), get(Clock))

  constructor(repository: RepositoryService, clock: Pick<Clock, 'now'>) {
    const usual = {
      name: usualSentenceName,
      description: usualSentenceDescription,
      idName: 'default-sentence-book',
    } as const
    const items = [UserSentenceBookSentence, 'userSentenceBookId'] as const
    super({ model: UserSentenceBook, items, usual }, repository, clock)
  }

  /** The newest first, those of all books without an id. Nothing when they can't be had. */
  getSentences(
    userSentenceBookId?: string,
    { isReadLocal = false } = {},
  ): Promise<readonly UserSentenceBookSentence[] | undefined> {
    return this.#find({ userSentenceBookId }, isReadLocal ? 'localOnly' : 'awaitRemoteWhenNoneExist')
  }

  async getSentence(id: string): Promise<UserSentenceBookSentence | undefined> {
    return (await this.#find({ id }, 'localOnly'))?.[0]
  }

  getSentencesBySource(articleId: string): Promise<readonly UserSentenceBookSentence[] | undefined> {
    return this.#find({ sourceType: 'article', sourceId: articleId }, 'awaitRemoteWhenNoneExist')
  }

  /** Brings this device's copy up to date. False when the backend couldn't answer. */
  async fetchSentences(): Promise<boolean> {
    const found = await this.#get({}, 'awaitRemote')
    return found.ok && !found.isOld
  }

  /** As many as the backend counted the last time, or as are here. */
  async getSentenceCount({ id, sentenceCount }: UserSentenceBook): Promise<number> {
    const here = await this.#find({ userSentenceBookId: id }, 'localOnly')
    return Math.max(sentenceCount ?? 0, here?.length ?? 0)
  }

  /**
   * Keeps new sentences, all of them or none. One that its source has already given to the book counts as kept; what the
   * learner types may stand there twice.
   *
   * @param onKept is told of them as soon as they are on this device, and of those that were there already. The backend may
   *   still refuse new ones.
   */
  async addSentences(bookId: string, sentences: readonly NewSentence[], onKept?: OnKept): Promise<boolean> {
    const { userId } = this
    const missing: NewSentence[] = []
    const existing: UserSentenceBookSentence[] = []
    for (const sentence of sentences) {
      const same = await this.#findSame(bookId, sentence)
      if (same) existing.push(same)
      else missing.push(sentence)
    }
    if (existing.length > 0) onKept?.(existing) // another phone may have added them since they were listed
    const now = this.clock.now()
    // A millisecond apart, so that they keep their order.
    const records = missing.map((sentence, index) => {
      const createdAt = new Date(now + index).toISOString()
      return UserSentenceBookSentence.create(
        { ...sentence, userId, userSentenceBookId: bookId, createdAt, updatedAt: createdAt },
        this.clock,
      )
    })
    return this.#write(records, onKept)
  }

  updateSentence(sentence: UserSentenceBookSentence, onKept?: OnKept): Promise<boolean> {
    return this.#write([{ ...sentence, updatedAt: new Date(this.clock.now()).toISOString() }], onKept)
  }

  async removeSentence({ id, userId }: UserSentenceBookSentence, onKept?: () => void): Promise<boolean> {
    return (await this.repository.deleteWhere(UserSentenceBookSentence, { id, userId }, onKept)).ok
  }

  protected make(book: NewCollection): UserSentenceBook {
    return UserSentenceBook.create(book, this.clock)
  }

  async #findSame(userSentenceBookId: string, { sentence, sourceType, sourceId }: NewSentence) {
    if (sourceType === 'manual') return undefined
    const same = { userSentenceBookId, sentence, sourceType, ...(sourceId !== undefined && { sourceId }) }
    return (await this.#find(same, 'localOnly'))?.[0]
  }

  async #find(where: Where, policy: RepositoryPolicy): Promise<readonly UserSentenceBookSentence[] | undefined> {
    const found = await this.#get(where, policy)
    return found.ok ? found.value : undefined
  }

  #get(where: Where, policy: RepositoryPolicy) {
    const query = { where: { ...where, userId: this.userId }, orderBy: { createdAt: 'desc' } } as const
    return this.repository.get(UserSentenceBookSentence, query, { policy })
  }

  async #write(sentences: readonly UserSentenceBookSentence[], onKept?: OnKept): Promise<boolean> {
    return (await this.repository.upsertAll(UserSentenceBookSentence, sentences, onKept)).ok
  }
}
