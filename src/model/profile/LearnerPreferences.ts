import type { Services } from '#/base/Services'
import { Preferences } from '#/platform/Preferences'
import { Learner, onNewOwner } from './Learner'

/**
 * The preferences of whoever uses the app. Each learner of a phone has other ones: the learner's mark follows the key. When
 * somebody else comes, all values count as changed elsewhere.
 */
export class LearnerPreferences extends Preferences {
  static make = ({ get }: Services) => new LearnerPreferences(get(Preferences), get(Learner))

  constructor(
    private readonly device: Preferences,
    private readonly learner: Pick<Learner, 'state' | 'subscribe'>,
  ) {
    super()
    device.onChange((key, isFromElsewhere) => {
      const own = this.#nameOf(key)
      if (own !== undefined) this.tell(own, isFromElsewhere)
    })
    onNewOwner(learner, (before) => {
      for (const key of new Set([...this.#keysOf(before), ...this.keys()])) this.tell(key, true)
    })
  }

  get(key: string) {
    return this.device.get(this.#keyOf(key))
  }

  set(key: string, value: string) {
    return this.device.set(this.#keyOf(key), value)
  }

  remove(key: string) {
    this.device.remove(this.#keyOf(key))
  }

  keys() {
    return this.#keysOf(this.learner.state.owner)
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
