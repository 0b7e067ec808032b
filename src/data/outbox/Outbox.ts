import { type GenericSchema, parse } from 'valibot'
import type { Clock } from '#/base/Clock'
import { parseJson } from '#/base/json'
import { logError, logHandle } from '#/base/log'
import { readableOnes } from '#/base/schema'
import { inTurn } from '#/base/timing/inTurn'
import { onceLater } from '#/base/timing/onceLater'
import type { WaitingItemTable } from '#/data/databases/records/WaitingItemTable'
import type { Preferences } from '#/platform/Preferences'
import type { Remote } from '#/platform/remote'

export interface Post<Item> {
  /** The outbox's name, and where new items are noted among the preferences. */
  readonly key: string
  readonly schema: GenericSchema<unknown, Item>
  /** Whose an item is. Null before the device got its first account: it becomes that one's. */
  readonly getOwner: (item: Item) => string | null
  readonly getLearner: () => string | null | undefined
  /**
   * "unreached" has to wait, what is "refused" would be refused again. An item may come twice, when an answer got lost on its
   * way: the server has to know it by its id.
   */
  readonly deliver: (items: readonly Item[], learner: string) => Promise<'taken' | 'refused' | 'unreached'>
  /** How many are delivered at once. */
  readonly partSize?: number
  /** How many of a learner's can wait; the oldest make room for new ones. */
  readonly capacity?: number
  /** Does what has to go before sending when it is tried again. Without it, the items are just sent. */
  readonly retry?: () => unknown
}

const retryMs = 5000

interface Waiting<Item> {
  readonly id: number
  readonly item: Item
}

/**
 * What a learner did and a server must get to know, whatever becomes of the app and its connection meanwhile. (Records of
 * the learner's tables have a road of their own: `RepositoryService.upsert`.)
 *
 * The items wait in a database. Before that each is noted among the preferences for a moment, since a page that is just
 * closing can't wait for the database. They aren't the place to stay: a browser that dies forgets their last minute.
 *
 * It is delivered by `send` or by itself, a few seconds after it came, and tried again as long as the server can't be reached.
 */
export class Outbox<Item extends object> {
  readonly #inTurn = inTurn()
  readonly #fileInTurn = inTurn()
  readonly #tryLater: () => void
  #nextSending: Promise<boolean> | undefined

  constructor(
    private readonly preferences: Pick<Preferences, 'get' | 'set' | 'remove' | 'onChange'>,
    /** `databases.tables.waitingDB.itemTable` */
    private readonly table: Pick<Remote<WaitingItemTable>, 'add' | 'getAll' | 'remove'>,
    clock: Pick<Clock, 'after'>,
    private readonly post: Post<Item>,
  ) {
    const { key, retry = () => this.send() } = post
    this.#tryLater = onceLater(clock, retryMs, () => {
      void this.getItems().then((items) => items?.length && retry())
    })
    // Another tab has something to send, and this one may have the database.
    preferences.onChange((changed, isFromElsewhere) => {
      if (changed === key && isFromElsewhere && this.#noted.length > 0) this.#tryLater()
    })
  }

  /** False when this device has no room for them. */
  async add(...items: readonly Item[]): Promise<boolean> {
    const isNoted = this.#note([...this.#noted, ...items])
    this.#tryLater()
    return (await this.#file(isNoted ? [] : items)) || isNoted
  }

  /** What the present learner did and the server doesn't know, the oldest first. Nothing when it can't be read. */
  async getItems(): Promise<readonly Item[] | undefined> {
    return (await this.#getWaiting())?.map(({ item }) => item)
  }

  /** Forgets some that the learner takes back, after those that are on their way. */
  withdraw(isMeant: (item: Item) => boolean): Promise<void> {
    return this.#inTurn(async () => {
      const waiting = (await this.#getWaiting()) ?? []
      await this.#remove(waiting.filter(({ item }) => isMeant(item)))
    })
  }

  /** Delivers what the present learner did, the oldest first. False when something has to wait. */
  send(): Promise<boolean> {
    // One that hasn't begun yet will deliver all that has come by then.
    this.#nextSending ??= this.#inTurn(async () => {
      this.#nextSending = undefined
      let { partSize = 1 } = this.post
      for (;;) {
        const learner = this.post.getLearner()
        const waiting = await this.#getWaiting(learner)
        const part = waiting?.slice(0, partSize)
        if (!learner || !part?.length) return part !== undefined
        if (learner !== this.post.getLearner()) continue // it would count for the next one
        const answer = await this.post.deliver(
          part.map(({ item }) => item),
          learner,
        )
        // Refused to the next learner's session, or not found there, says nothing of what this one did.
        if (learner !== this.post.getLearner()) continue
        if (answer === 'unreached') {
          this.#tryLater()
          return false
        }
        if (answer === 'refused' && part.length > 1)
          partSize = 1 // the one that is never taken must not hold up the others
        else if (!(await this.#remove(part))) return false
      }
    })
    return this.#nextSending
  }

  /** Nothing when the database can't be read: another tab may have it. */
  async #getWaiting(learner = this.post.getLearner()): Promise<readonly Waiting<Item>[] | undefined> {
    const { key, schema } = this.post
    if (!(await this.#file())) return undefined
    if (!learner) return []
    const rows = await this.#try(() => this.table.getAll(key, learner))
    return rows?.flatMap(({ id, item }) => parse(readableOnes(schema), [item]).map((item) => ({ id, item })))
  }

  async #remove(waiting: readonly Waiting<Item>[]): Promise<boolean> {
    return (await this.#try(() => this.table.remove(waiting.map(({ id }) => id)).then(() => true))) ?? false
  }

  /** Brings what is noted into the database, and others that there was no room for. */
  #file(others: readonly Item[] = []): Promise<boolean> {
    return this.#fileInTurn(async () => {
      const { key, getOwner, capacity = Infinity } = this.post
      const noted = this.#noted
      const items = [...noted, ...others].map((item) => ({ owner: getOwner(item), item }))
      if (items.length === 0) return true
      const isFiled = await this.#try(() => this.table.add(key, items, capacity).then(() => true))
      if (isFiled) this.#note(this.#noted.slice(noted.length)) // others may have come meanwhile
      return isFiled ?? false
    })
  }

  async #try<Answer>(work: () => Promise<Answer>): Promise<Answer | undefined> {
    try {
      return await work()
    } catch (exception) {
      logHandle(exception, `The database of "${this.post.key}" can't be used`)
      return undefined
    }
  }

  /** A damaged item costs only itself. */
  get #noted(): readonly Item[] {
    const { key, schema } = this.post
    const text = this.preferences.get(key)
    if (text === undefined) return []
    const stored = parseJson(text)
    const list = Array.isArray(stored) ? stored : []
    const items = parse(readableOnes(schema), list)
    if (stored !== list || items.length < list.length) {
      logError(`"${key}" is damaged and set aside`)
      this.preferences.set(`${key}_unreadable`, text)
      this.#note(items)
    }
    return items
  }

  #note(items: readonly Item[]): boolean {
    const { key } = this.post
    if (items.length > 0) return this.preferences.set(key, JSON.stringify(items))
    this.preferences.remove(key)
    return true
  }
}
