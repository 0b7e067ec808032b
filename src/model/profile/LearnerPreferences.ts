import { string } from 'valibot'
import type { Services } from '#/base/Services'
import { list, read } from '#/base/schema'
import { Preferences } from '#/platform/Preferences'
import { Learner, onNewOwner } from './Learner'

/** Names what the first learner of the phone has, whose keys bear no mark. All else without one is the device's. */
const firstKeys = 'first_learner_keys'

/**
 * The preferences of whoever uses the app. Each learner of a phone has other ones: the learner's mark follows the key. When
 * somebody else comes, all values count as changed elsewhere.
 */
export class LearnerPreferences extends Preferences {
  static make = ({ get }: Services) => new LearnerPreferences(get(Preferences), get(Learner))

  readonly #noted: Set<string>

  constructor(
    private readonly device: Preferences,
    private readonly learner: Pick<Learner, 'state' | 'subscribe'>,
  ) {
    super()
    const noted = read(list(string()), device.getJson(firstKeys))
    this.#noted = new Set(noted.ok ? noted.value : [])
    device.onChange((key, isFromElsewhere) => {
      const own = this.#nameOf(key)
      if (own !== undefined) this.tell(own, isFromElsewhere)
    })
    onNewOwner(learner, (before) => {
      for (const key of new Set([...this.#keysOf(before), ...this.keys()])) this.tell(key, true)
    })
  }

  get(key: string) {
    const value = this.device.get(this.#keyOf(key))
    if (value !== undefined) this.#note(key)
    return value
  }

  set(key: string, value: string) {
    this.#note(key)
    return this.device.set(this.#keyOf(key), value)
  }

  remove(key: string) {
    this.device.remove(this.#keyOf(key))
  }

  keys() {
    return this.#keysOf(this.learner.state.owner)
  }

  /** Removes all that a learner has here. */
  forget(owner: string) {
    const keys = owner ? this.#keysOf(owner).map((name) => `${name}@${owner}`) : [...this.#noted, firstKeys]
    for (const key of keys) this.device.remove(key)
    if (!owner) this.#noted.clear()
  }

  #note(name: string) {
    if (this.learner.state.owner || this.#noted.has(name)) return
    this.#noted.add(name)
    this.device.setJson(firstKeys, [...this.#noted])
  }

  #keyOf(name: string) {
    const { owner } = this.learner.state
    return owner ? `${name}@${owner}` : name
  }

  #keysOf(owner: string) {
    return this.device.keys().flatMap((key) => this.#nameOf(key, owner) ?? [])
  }

  /** None for what belongs to another learner. */
  #nameOf(key: string, owner = this.learner.state.owner): string | undefined {
    const [name, mark = ''] = key.split('@')
    return mark === owner ? name : undefined
  }
}
