import { randomInt } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import type { ApiDatabase } from '../ApiDatabase'
import { Tries } from '../accounts/Tries'
import type { Library } from '../libraries/Shelf'
import { replaceFile } from '../replaceFile'

export type SharedKind = 'article' | 'album'

/** An article or a library that its owner lets others see. */
export interface Share {
  readonly id: string
  readonly kind: SharedKind
  /** The article's or library's id. */
  readonly itemId: string
  readonly ownerId: string
  /** Days, counted from `since`, for which it can be opened; 0 for ever. */
  readonly expired: number
  readonly since: number
  /** Whether those who have opened it may hand it on. */
  readonly isForward: boolean
  /** Its owner tells it to others and may read it here again; a learner's own passwords are never kept like this. */
  readonly password: string | null
}

export type ShareSettings = Pick<Share, 'expired' | 'isForward' | 'password'>

/** Why somebody who has opened it doesn't see it any more. */
export type Closed = 'SHARE-DISABLED' | 'SHARE-EXPIRED'

const dayMs = 24 * 60 * 60 * 1000
const usual: ShareSettings = { expired: 0, isForward: true, password: null }

/** Without what looks alike, since some will type it. Too many to be found by trying. */
const letters = 'abcdefghjkmnpqrstuvwxyz23456789'
const makeId = () => Array.from({ length: 12 }, () => letters[randomInt(letters.length)]).join('')

/** Whoever reads a password can't tell these apart. */
const asRead = (password: string) => password.replaceAll('O', '0').replaceAll('I', '1')

interface Article {
  readonly id: string
  readonly ownerId: string
}

/** What learners share, and who has opened it, in one small file. */
export class Shares {
  readonly #shares: Map<string, Share>
  /** By account: the shares that it has opened. */
  readonly #opened: Map<string, readonly string[]>
  /** Whoever makes many accounts gets no further than one. */
  readonly #wrongTries: { readonly byAccount: Tries; readonly byShare: Tries }

  constructor(
    private readonly file: string,
    db: ApiDatabase,
    private readonly libraries: { find(id: string): Pick<Library, 'articleIds'> | undefined },
    private readonly clock: { now(): number } = Date,
  ) {
    const saved = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
    this.#shares = new Map(saved.shares)
    this.#opened = new Map(saved.opened)
    this.#wrongTries = {
      byAccount: new Tries(db, { name: 'share by', most: 10, periodMs: dayMs / 96 }, clock),
      byShare: new Tries(db, { name: 'share', most: 200, mostOfAll: 2000, periodMs: dayMs }, clock),
    }
  }

  find(id: string): Share | undefined {
    return this.#shares.get(id)
  }

  isExpired({ expired, since }: Share): boolean {
    return expired > 0 && this.clock.now() >= since + expired * dayMs
  }

  /** The one that leads to an article or library. One that has expired leads nowhere, so it counts as none. */
  of(kind: SharedKind, itemId: string): Share | undefined {
    return [...this.#shares.values()].findLast(
      (share) => share.kind === kind && share.itemId === itemId && !this.isExpired(share),
    )
  }

  /** The present one, or a new one. */
  create(ownerId: string, kind: SharedKind, itemId: string): Share {
    return (
      this.of(kind, itemId) ?? this.#put({ id: makeId(), kind, itemId, ownerId, since: this.clock.now(), ...usual })
    )
  }

  /** The days are counted anew. */
  change(share: Share, settings: ShareSettings): Share {
    return this.#put({ ...share, ...settings, since: this.clock.now() })
  }

  remove({ id }: Share) {
    this.#shares.delete(id)
    this.#save()
  }

  /** Whoever has opened it needn't tell the password again. Nobody is told while somebody tries too often. */
  async isRight(
    accountId: string,
    { id, ownerId, password }: Share,
    given: string | null,
    network?: string,
  ): Promise<boolean | undefined> {
    if (password === null || ownerId === accountId || this.#opened.get(accountId)?.includes(id)) return true
    if (!given) return false // only a question whether it has one
    const { byAccount, byShare } = this.#wrongTries
    const key = `${accountId} ${id}`
    if (!(await byAccount.isFree(key)) || !(await byShare.isFree(id, network))) return undefined
    if (asRead(given) === asRead(password)) return true
    await byAccount.take(key)
    await byShare.take(id, network)
    return false
  }

  /** From now on the learner sees what is shared, until the share ends. */
  open(accountId: string, { id, ownerId }: Share) {
    const known = this.#opened.get(accountId) ?? []
    if (ownerId === accountId || !this.#shares.has(id) || known.includes(id)) return
    this.#opened.set(accountId, [...known, id])
    this.#save()
  }

  /** What a learner has opened and may still see. */
  openTo(accountId: string): Share[] {
    return this.#openedBy(accountId).filter((share) => !this.isExpired(share))
  }

  /** Those of somebody's articles that a learner doesn't see, and why. */
  whyClosed(accountId: string, articles: readonly Article[]): ReadonlyMap<string, Closed> {
    const opened = this.#openedBy(accountId)
    return new Map(
      articles.flatMap((article) => {
        const shares = opened.filter((share) => this.#holds(share, article))
        if (shares.some((share) => !this.isExpired(share))) return []
        return [[article.id, shares.length > 0 ? 'SHARE-EXPIRED' : 'SHARE-DISABLED']]
      }),
    )
  }

  /** An article or library is deleted, and with it what led there. */
  forgetItem(itemId: string) {
    for (const share of this.#shares.values()) if (share.itemId === itemId) this.#shares.delete(share.id)
    this.#save()
  }

  /** All that an account had. */
  forget(accountId: string) {
    for (const { id, ownerId } of this.#shares.values()) if (ownerId === accountId) this.#shares.delete(id)
    this.#opened.delete(accountId)
    this.#save()
  }

  /** A library shows those of its articles that are its owner's. */
  #holds({ kind, itemId, ownerId }: Share, article: Article): boolean {
    if (ownerId !== article.ownerId) return false
    return kind === 'article' ? itemId === article.id : !!this.libraries.find(itemId)?.articleIds.includes(article.id)
  }

  #openedBy(accountId: string): Share[] {
    return (this.#opened.get(accountId) ?? []).flatMap((id) => this.#shares.get(id) ?? [])
  }

  #put(share: Share): Share {
    this.#shares.set(share.id, share)
    this.#save()
    return share
  }

  #save() {
    replaceFile(this.file, JSON.stringify({ shares: [...this.#shares], opened: [...this.#opened] }))
  }
}
