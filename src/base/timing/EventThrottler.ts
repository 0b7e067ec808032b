import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'

/** Keeps hasty fingers from doing a thing twice. One for the whole app, whatever the actions are. */
export class EventThrottler {
  static make = ({ get }: Services) => new EventThrottler(get(Clock))

  #lastRun = Number.NEGATIVE_INFINITY
  #callOff: Off | undefined

  constructor(private readonly clock: Clock) {}

  /** Runs the action, unless another one ran just before; then it answers false. */
  throttle(action: () => void, throttleMs = 300): boolean {
    const now = this.clock.ticks()
    if (now - this.#lastRun <= throttleMs) return false
    this.#lastRun = now
    action()
    return true
  }

  /** Runs the action after a second in which no other was handed in. */
  debounce(action: () => void): void {
    this.#callOff?.()
    this.#callOff = this.clock.after(1000, action)
  }
}
