import type { Off } from './Store'

/** Things that happen, told to whoever wants to hear of them. What stays is state: see `Store`. */
export class Events<Event> {
  readonly #listeners = new Set<(event: Event) => void>()

  readonly subscribe = (listener: (event: Event) => void): Off => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  tell(event: Event) {
    for (const listener of [...this.#listeners]) listener(event)
  }
}
