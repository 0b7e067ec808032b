import { type GenericSchema, parse } from 'valibot'
import { parseJson } from '#/base/json'
import { logError } from '#/base/log'
import { readableOnes } from '#/base/schema'
import { inTurn } from '#/base/timing/inTurn'
import type { Preferences } from '#/platform/Preferences'

interface Post<Item> {
  /** Where the items lie among the preferences, as a list. */
  readonly key: string
  readonly schema: GenericSchema<unknown, Item>
  /** Whose an item is. Null before the device got its first account: it goes with whoever comes. */
  readonly getOwner: (item: Item) => string | null
  readonly getLearner: () => string | null | undefined
  /** "unreached" has to wait, what is "refused" would be refused again. */
  readonly deliver: (items: readonly Item[]) => Promise<'taken' | 'refused' | 'unreached'>
  /** How many are delivered at once. */
  readonly partSize?: number
  /** How many can wait; the oldest make room for new ones. */
  readonly capacity?: number
}

/**
 * What a learner did and a server must get to know, whatever becomes of the app and its connection meanwhile. (Records of
 * the learner's tables have a road of their own: `RepositoryService.keep`.)
 */
export class Outbox<Item extends object> {
  readonly #inTurn = inTurn()

  constructor(
    private readonly preferences: Pick<Preferences, 'get' | 'set' | 'remove'>,
    private readonly post: Post<Item>,
  ) {}

  /** All that waits, the oldest first. A damaged item costs only itself. */
  get items(): readonly Item[] {
    const { key, schema } = this.post
    const text = this.preferences.get(key)
    if (text === undefined) return []
    const stored = parseJson(text)
    const list = Array.isArray(stored) ? stored : []
    const items = parse(readableOnes(schema), list)
    if (stored !== list || items.length < list.length) {
      logError(`"${key}" is damaged and set aside`)
      this.preferences.set(`${key}_unreadable`, text)
      this.replace(items)
    }
    return items
  }

  /** False when there is no room. */
  add(item: Item): boolean {
    return this.replace([...this.items, item])
  }

  replace(items: readonly Item[]): boolean {
    const { key, capacity = Infinity } = this.post
    if (items.length > 0) return this.preferences.set(key, JSON.stringify(items.slice(-capacity)))
    this.preferences.remove(key)
    return true
  }

  /** Forgets some that the learner takes back, after those that are on their way. */
  withdraw(isMeant: (item: Item) => boolean): Promise<void> {
    return this.#inTurn(async () => void this.replace(this.items.filter((item) => !isMeant(item))))
  }

  /** Delivers what the present learner did, the oldest first. False when something has to wait. */
  send(): Promise<boolean> {
    return this.#inTurn(async () => {
      let { partSize = 1 } = this.post
      for (;;) {
        const part = this.#own.slice(0, partSize)
        if (part.length === 0) return true
        const answer = await this.post.deliver(part)
        if (answer === 'unreached') return false
        if (answer === 'refused' && part.length > 1)
          partSize = 1 // the one that is never taken must not hold up the others
        else if (!this.#remove(part)) return false
      }
    })
  }

  get #own(): readonly Item[] {
    const learner = this.post.getLearner()
    return learner ? this.items.filter((item) => (this.post.getOwner(item) ?? learner) === learner) : []
  }

  /** Others may have come meanwhile, and some may say the same. */
  #remove(sent: readonly Item[]): boolean {
    const texts = sent.map((item) => JSON.stringify(item))
    return this.replace(
      this.items.filter((item) => {
        const at = texts.indexOf(JSON.stringify(item))
        if (at >= 0) texts.splice(at, 1)
        return at < 0
      }),
    )
  }
}
