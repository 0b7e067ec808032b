import type { Clock } from '#/base/Clock'

const memoryMs = 3000

/** Knows what has just been done: a link that is tapped twice, or arrives by two ways, acts once. */
export class Repeats {
  readonly #doneAt = new Map<string, number>()

  constructor(private readonly clock: Pick<Clock, 'ticks'>) {}

  /** Whether this was done a moment ago; if not, it counts as done now. */
  isRepeat(key: string): boolean {
    const now = this.clock.ticks()
    const doneAt = this.#doneAt.get(key)
    if (doneAt !== undefined && now - doneAt < memoryMs) return true // a series of taps doesn't make it longer
    this.#doneAt.set(key, now)
    return false
  }
}
