import { randomUUID } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { hasAll } from '../hasAll'
import { replaceFile } from '../replaceFile'

/** Articles in an order, under a name: a group of a learner's. */
export interface Group {
  readonly id: string
  readonly ownerId: string
  readonly addTime: string
  readonly updateTime: string
  readonly name: string
  readonly articleIds: readonly string[]
  readonly isClosed?: true
}

/** A long document, made to articles a few pieces at a time. */
export interface LibraryDocument {
  readonly generationId: string
  /** Its file. */
  readonly name: string
  readonly pieces: readonly string[]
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

/** Those that aren't named keep their order, behind the others. */
const putInOrder = (ids: readonly string[], wanted: readonly string[]) => {
  const known = new Set(ids)
  return [...new Set([...wanted.filter((id) => known.has(id)), ...ids])]
}

/** What is left of a library for those who collect it, after its owner has deleted it or stopped sharing it. */
export const close = <Item extends Group>(item: Item): Item => ({
  ...item,
  ownerId: '',
  articleIds: [],
  document: null,
  isClosed: true,
})

/** The learners' groups, or their libraries, in one small file. */
export class Shelf<Item extends Group> {
  readonly #items: Map<string, Item>
  /** By account: what is in its list, the own ones and those that it collects. */
  readonly #lists: Map<string, readonly string[]>

  constructor(private readonly file: string) {
    mkdirSync(dirname(file), { recursive: true })
    const saved = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
    this.#items = new Map(saved.items)
    this.#lists = new Map(saved.lists)
  }

  /** The ids of a learner's list, in the learner's order. */
  list(accountId: string): readonly string[] {
    return this.#lists.get(accountId) ?? []
  }

  find(id: string): Item | undefined {
    return this.#items.get(id)
  }

  findOwn(accountId: string, id: string): Item | undefined {
    const item = this.#items.get(id)
    return item?.ownerId === accountId ? item : undefined
  }

  /**
   * Groups are added behind the others, libraries before them. An empty one that is just like another is that one: the learner
   * tapped again, since the answer got lost on its way.
   */
  add(ownerId: string, facts: Omit<Item, 'id' | 'ownerId' | 'addTime' | 'updateTime'>, { isFirst = false } = {}): Item {
    const isSame = (item: Item) => item.articleIds.length === 0 && hasAll<typeof facts>(item, facts)
    const same = this.list(ownerId)
      .flatMap((id) => this.findOwn(ownerId, id) ?? [])
      .find(isSame)
    if (same) return same
    const time = new Date().toISOString()
    const item = { ...facts, id: randomUUID(), ownerId, addTime: time, updateTime: time } as Item
    this.#items.set(item.id, item)
    const others = this.list(ownerId)
    this.#keep(ownerId, isFirst ? [item.id, ...others] : [...others, item.id])
    return item
  }

  change({ id }: Item, change: Partial<Item> | Partial<Group>): Item {
    const changed = { ...(this.#items.get(id) as Item), ...change, updateTime: new Date().toISOString() }
    this.#items.set(id, changed)
    this.#save()
    return changed
  }

  arrange(item: Item, articleIds: readonly string[]) {
    this.change(item, { articleIds: putInOrder(item.articleIds, articleIds) })
  }

  /** One of somebody else's comes into the list, once. */
  collect(accountId: string, id: string) {
    this.#keep(accountId, [...new Set([id, ...this.list(accountId)])])
  }

  /** An own one is gone, another one only leaves the list. */
  remove(accountId: string, id: string) {
    const own = this.findOwn(accountId, id)
    const isCollected = [...this.#lists].some(([other, ids]) => other !== accountId && ids.includes(id))
    if (own && isCollected) this.#items.set(id, close(own))
    else if (own) this.#items.delete(id)
    this.#keep(
      accountId,
      this.list(accountId).filter((other) => other !== id),
    )
  }

  order(accountId: string, ids: readonly string[]) {
    this.#keep(accountId, putInOrder(this.list(accountId), ids))
  }

  /** All that an account had. */
  forget(accountId: string) {
    for (const { id, ownerId } of this.#items.values()) if (ownerId === accountId) this.#items.delete(id)
    this.#lists.delete(accountId)
    this.#save()
  }

  #keep(accountId: string, ids: readonly string[]) {
    this.#lists.set(accountId, ids)
    this.#save()
  }

  #save() {
    replaceFile(this.file, JSON.stringify({ items: [...this.#items], lists: [...this.#lists] }))
  }
}
