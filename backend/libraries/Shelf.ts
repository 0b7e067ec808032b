import type { Fragment } from 'postgres'
import type { ApiDatabase } from '../ApiDatabase'
import { isId } from '../accounts/Accounts'
import { hasAll } from '../hasAll'

/** Articles in an order, under a name, as they were when they were read: a group of a learner's. */
export interface Group {
  readonly id: string
  readonly ownerId: string
  readonly addedAt: Date
  readonly updatedAt: Date
  readonly name: string
  readonly articleIds: readonly string[]
  readonly isClosed: boolean
}

/** A long document, made to articles a few pieces at a time. */
export interface LibraryDocument {
  /** Another one after each batch: whoever asks for the next one says by it how far the library had grown. */
  readonly generationId: string
  /** Its file. */
  readonly name: string
  /** Of the whole wish: one that comes again is known. */
  readonly digest: string
  readonly pieceCount: number
  readonly voice: string
  readonly vocabularyLevel: string
  /** How many of the pieces are articles by now. */
  readonly generatedCount: number
}

/** Articles in an order, which others may collect, too. */
export interface Library extends Group {
  readonly description: string | null
  readonly coverImage: string | null
  /** What all of it is made of. */
  readonly document: LibraryDocument | null
}

type Facts<Item> = Omit<Item, 'id' | 'ownerId' | 'addedAt' | 'updatedAt' | 'isClosed' | 'articleIds'>

/** What is left of a library for those who collect it, after its owner has deleted it or stopped sharing it. */
export const close = <Item extends Group>(item: Item): Item => ({
  ...item,
  ownerId: '',
  articleIds: [],
  document: null,
  isClosed: true,
})

/** The learners' groups, or their libraries. */
export class Shelf<Item extends Group> {
  constructor(
    private readonly db: ApiDatabase,
    private readonly kind: 'group' | 'library',
  ) {}

  /** The ids of a learner's list, in the learner's order. */
  async list(accountId: string): Promise<string[]> {
    const found = await this.db.sql<{ itemId: string }[]>`
      select item_id from shelf_places where account_id = ${accountId} and kind = ${this.kind} order by place, item_id`
    return found.map(({ itemId }) => itemId)
  }

  async find(id: string): Promise<Item | undefined> {
    return (await this.findAll([id]))[0]
  }

  async findAll(ids: readonly string[]): Promise<Item[]> {
    const wanted = ids.filter(isId)
    return wanted.length > 0 ? this.#find(this.db.sql`id = any(${wanted})`) : []
  }

  async findOwn(accountId: string, id: string): Promise<Item | undefined> {
    if (!isId(id)) return undefined
    return (await this.#find(this.db.sql`id = ${id} and account_id = ${accountId} and not is_closed`))[0]
  }

  findAllOwn(accountId: string): Promise<Item[]> {
    return this.#find(this.db.sql`account_id = ${accountId} and not is_closed`)
  }

  /**
   * Groups are added behind the others, libraries before them. An empty one that is just like another is that one: the learner
   * tapped again, since the answer got lost on its way.
   */
  add(ownerId: string, facts: Facts<Item>): Promise<Item> {
    return this.db.transaction(async () => {
      const { sql } = this.db
      await this.db.lock(`${this.kind} of ${ownerId}`)
      const own = await this.findAllOwn(ownerId)
      const same = own.find((item) => item.articleIds.length === 0 && hasAll<Facts<Item>>(item, facts))
      if (same) return same
      const time = new Date()
      const row = { ...facts, kind: this.kind, accountId: ownerId, addedAt: time, updatedAt: time }
      const [item] = await sql<[Item]>`insert into shelf_items ${sql(row)} returning *, account_id as owner_id`
      await this.#place(ownerId, item.id)
      return item
    })
  }

  /** Nothing if somebody has deleted it meanwhile. */
  async change({ id }: Item, change: Partial<Facts<Item>>): Promise<Item | undefined> {
    const { sql } = this.db
    const [changed] = await sql<Item[]>`
      update shelf_items set ${sql({ ...change, updatedAt: new Date() } as object)}
      where id = ${id} returning *, account_id as owner_id`
    return changed
  }

  /** Those that are there already stay in their place. */
  addArticles({ id }: Item, ids: readonly string[]): Promise<Item | undefined> {
    const { sql } = this.db
    const fresh = [...new Set(ids.filter(isId))]
    return this.#arrange(
      id,
      sql`article_ids || array(
        select id from unnest(${fresh}::uuid[]) with ordinality as fresh(id, place)
        where id <> all(article_ids) order by place
      )`,
    )
  }

  removeArticles({ id }: Item, ids: readonly string[]): Promise<Item | undefined> {
    const { sql } = this.db
    return this.#arrange(
      id,
      sql`array(
        select id from unnest(article_ids) with ordinality as own(id, place)
        where id <> all(${ids.filter(isId)}::uuid[]) order by place
      )`,
    )
  }

  /** Those that aren't named keep their order, behind the others. */
  arrange({ id }: Item, ids: readonly string[]): Promise<Item | undefined> {
    const { sql } = this.db
    return this.#arrange(
      id,
      sql`array(
        select id from unnest(article_ids) with ordinality as own(id, place)
        order by array_position(${ids.filter(isId)}::uuid[], id), place
      )`,
    )
  }

  /** One of somebody else's comes into the list, once. */
  collect(accountId: string, id: string): Promise<void> {
    return this.#place(accountId, id)
  }

  /** An own one is gone, another one only leaves the list. */
  async remove(accountId: string, id: string) {
    if (!isId(id)) return
    await this.db.transaction(async () => {
      const { sql } = this.db
      await sql`delete from shelf_places where account_id = ${accountId} and item_id = ${id}`
      const own = sql`id = ${id} and account_id = ${accountId} and kind = ${this.kind}`
      const left = await sql`
        update shelf_items set is_closed = true, article_ids = '{}', document = null
        where ${own} and exists (select from shelf_places where item_id = ${id}) returning id`
      if (left.length > 0) await sql`delete from library_pieces where item_id = ${id}`
      else await sql`delete from shelf_items where ${own}`
    })
  }

  /** Those that aren't named keep their order, behind the others. */
  async order(accountId: string, ids: readonly string[]) {
    await this.db.sql`
      update shelf_places set place = wanted.place
      from (
        select item_id, row_number() over (order by array_position(${ids.filter(isId)}::uuid[], item_id), place) as place
        from shelf_places where account_id = ${accountId} and kind = ${this.kind}
      ) as wanted
      where account_id = ${accountId} and shelf_places.item_id = wanted.item_id`
  }

  /** Keeps the pieces of a long document until it is their turn. */
  async addPieces({ id }: Item, pieces: readonly string[]) {
    await this.db.sql`
      insert into library_pieces (item_id, place, content)
      select ${id}, place, content from unnest(${pieces as string[]}::text[]) with ordinality as piece(content, place)`
  }

  /** The next ones, which somebody is about to make articles of. */
  async takePieces({ id }: Item, count: number): Promise<string[]> {
    const taken = await this.db.sql<{ place: number; content: string }[]>`
      delete from library_pieces where item_id = ${id} and place in (
        select place from library_pieces where item_id = ${id} order by place limit ${count}
      ) returning place, content`
    return taken.toSorted((one, other) => one.place - other.place).map(({ content }) => content)
  }

  async #place(accountId: string, id: string) {
    const { sql } = this.db
    const end = this.kind === 'library' ? sql`min(place) - 1` : sql`max(place) + 1`
    await sql`
      insert into shelf_places (account_id, item_id, kind, place)
      select ${accountId}, ${id}, ${this.kind}, coalesce(${end}, 0) from shelf_places where account_id = ${accountId}
      on conflict do nothing`
  }

  async #arrange(id: string, articleIds: Fragment): Promise<Item | undefined> {
    const { sql } = this.db
    const [arranged] = await sql<Item[]>`
      update shelf_items set updated_at = ${new Date()}, article_ids = ${articleIds} where id = ${id} returning *, account_id as owner_id`
    return arranged
  }

  async #find(condition: Fragment): Promise<Item[]> {
    const { sql } = this.db
    const found = await sql<Item[]>`
      select *, account_id as owner_id from shelf_items where kind = ${this.kind} and ${condition} order by added_at`
    return found.map((item) => (item.isClosed ? close(item) : item))
  }
}
