import { randomInt } from 'node:crypto'
import type { Fragment } from 'postgres'
import type { ApiDatabase } from '../ApiDatabase'
import { isId } from '../accounts/Accounts'
import { Tries } from '../accounts/Tries'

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
  readonly since: Date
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
const columns = { article: 'article_id', album: 'library_id' } as const

/** Without what looks alike, since some will type it. Too many to be found by trying. */
const letters = 'abcdefghjkmnpqrstuvwxyz23456789'
const makeId = () => Array.from({ length: 12 }, () => letters[randomInt(letters.length)]).join('')

/** Whoever reads a password can't tell these apart. */
const asRead = (password: string) => password.replaceAll('O', '0').replaceAll('I', '1')

/** What learners share, and who has opened it. */
export class Shares {
  /** Whoever makes many accounts gets no further than one. */
  readonly #wrongTries: { readonly byAccount: Tries; readonly byShare: Tries }

  constructor(
    private readonly db: ApiDatabase,
    private readonly clock: { now(): number } = Date,
  ) {
    this.#wrongTries = {
      byAccount: new Tries(db, { name: 'share by', most: 10, periodMs: dayMs / 96 }, clock),
      byShare: new Tries(db, { name: 'share', most: 200, mostOfAll: 2000, periodMs: dayMs }, clock),
    }
  }

  async find(id: string): Promise<Share | undefined> {
    return (await this.#find(this.db.sql`id = ${id}`))[0]
  }

  isExpired({ expired, since }: Pick<Share, 'expired' | 'since'>): boolean {
    return expired > 0 && this.clock.now() >= since.getTime() + expired * dayMs
  }

  /**
   * Those by which a learner may hand on these articles or libraries: of the own ones, and of those of others whose owner allows
   * it. One that has expired leads nowhere, so it counts as none.
   */
  async of(accountId: string, kind: SharedKind, itemIds: readonly string[]): Promise<ReadonlyMap<string, Share>> {
    const { sql } = this.db
    const found = await this.#find(sql`
      ${sql(columns[kind])} = any(${itemIds.filter(isId)}::uuid[]) and ${this.#isValid} and (
        account_id = ${accountId}
        or is_forward and id in (select share_id from opened_shares where account_id = ${accountId})
      )`)
    return new Map(found.map((share) => [share.itemId, share]))
  }

  /** The present one, or a new one. */
  create(ownerId: string, kind: SharedKind, itemId: string): Promise<Share> {
    return this.db.transaction(async () => {
      const { sql } = this.db
      await this.db.lock(`share of ${itemId}`)
      const known = (await this.of(ownerId, kind, [itemId])).get(itemId)
      if (known) return known
      const id = makeId()
      const since = new Date(this.clock.now())
      await sql`insert into shares ${sql({ id, accountId: ownerId, [columns[kind]]: itemId, since, ...usual })}`
      return { id, kind, itemId, ownerId, since, ...usual }
    })
  }

  /** The days are counted anew. */
  async change({ id }: Share, settings: ShareSettings) {
    const { sql } = this.db
    await sql`update shares set ${sql({ ...settings, since: new Date(this.clock.now()) })} where id = ${id}`
  }

  async remove({ id }: Share) {
    await this.db.sql`delete from shares where id = ${id}`
  }

  /** Whoever has opened it needn't tell the password again. Nobody is told while somebody tries too often. */
  async isRight(
    accountId: string,
    { id, ownerId, password }: Share,
    given: string | null,
    network?: string,
  ): Promise<boolean | undefined> {
    if (password === null || ownerId === accountId) return true
    const { sql } = this.db
    const opened = await sql`select from opened_shares where account_id = ${accountId} and share_id = ${id}`
    if (opened.length > 0) return true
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
  async open(accountId: string, { id }: Share) {
    await this.db.sql`
      insert into opened_shares (account_id, share_id)
      select ${accountId}, id from shares where id = ${id} and account_id <> ${accountId} on conflict do nothing`
  }

  /** The ids of those libraries that a learner has opened and may still see. */
  async librariesOpenTo(accountId: string): Promise<ReadonlySet<string>> {
    const { sql } = this.db
    const found = await this.#find(sql`
      id in (select share_id from opened_shares where account_id = ${accountId}) and ${this.#isValid}`)
    return new Set(found.map(({ itemId }) => itemId))
  }

  /** Those of others' articles that a learner doesn't see, and why. A library shows those that are its owner's. */
  async whyClosed(accountId: string, articleIds: readonly string[]): Promise<ReadonlyMap<string, Closed>> {
    const { sql } = this.db
    const opened = await sql<{ id: string; isOpen: boolean }[]>`
      select articles.id, bool_or(${this.#isValid}) as is_open
      from opened_shares join shares on shares.id = share_id
        left join shelf_items on shelf_items.id = library_id
        join articles on articles.account_id = shares.account_id
          and (articles.id = article_id or articles.id = any(article_ids))
      where opened_shares.account_id = ${accountId} and articles.id = any(${articleIds as string[]}::uuid[])
      group by articles.id`
    const reasons = new Map<string, Closed>(articleIds.map((id) => [id, 'SHARE-DISABLED']))
    for (const { id, isOpen } of opened) {
      if (isOpen) reasons.delete(id)
      else reasons.set(id, 'SHARE-EXPIRED')
    }
    return reasons
  }

  /** An article or library is deleted, and with it what led there. */
  async forgetItem(itemId: string) {
    await this.db.sql`delete from shares where article_id = ${itemId} or library_id = ${itemId}`
  }

  get #isValid(): Fragment {
    return this.db.sql`(expired = 0 or since + expired * interval '1 day' > ${new Date(this.clock.now())})`
  }

  #find(condition: Fragment): Promise<Share[]> {
    return this.db.sql<Share[]>`
      select *, account_id as owner_id, coalesce(article_id, library_id) as item_id,
        case when article_id is null then 'album' else 'article' end as kind
      from shares where ${condition} order by since`
  }
}
