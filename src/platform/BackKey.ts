import type { Off } from '#/base/Store'

/**
 * The phone's back key. The browser knows it only as a step back in its history, so each thing that the key can close is
 * one entry there. `follow` is told what should lie in the history and brings it about.
 */
export abstract class BackKey {
  /** The addresses of all that is open, from the first page to what lies on top. */
  abstract follow(addresses: readonly string[]): void
  /** The learner went back by so many steps; `follow` is expected to be called with what is left. */
  abstract onBack(listener: (steps: number) => void): Off
}

export class BrowserBackKey extends BackKey {
  #wanted: readonly string[] = []
  /** How many entries the history holds up to the current one. A reload leaves those of the time before. */
  #held = (history.state?.depth ?? 0) + 1
  #isMoving = false
  readonly #listeners = new Set<(steps: number) => void>()

  constructor() {
    super()
    history.scrollRestoration = 'manual'
    window.addEventListener('popstate', (event) => this.#arrive((event.state?.depth ?? 0) + 1))
  }

  follow(addresses: readonly string[]) {
    this.#wanted = addresses
    this.#settle()
  }

  onBack(listener: (steps: number) => void) {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  #arrive(held: number) {
    const steps = this.#held - held
    this.#held = held
    if (this.#isMoving) {
      this.#isMoving = false
      this.#settle()
    } else if (steps > 0) for (const listener of this.#listeners) listener(steps)
    else this.#settle() // forward leads to what is closed: stay here
  }

  /** The history also counts the steps of web pages that show inside the app, and `go` would stop at one of those. */
  #go(steps: number) {
    const current = window.navigation?.currentEntry
    if (!current) return history.go(steps) // older Safaris
    const target = navigation.entries()[current.index + steps]
    if (!target) return this.#stay() // a step further back would leave the app
    const { committed, finished } = navigation.traverseTo(target.key)
    finished?.catch(() => {})
    committed?.catch((error: DOMException) => {
      if (error.name === 'InvalidStateError') this.#stay() // the browser has dropped that entry; else a reload called it off
    })
  }

  /** After two quick reloads the history may hold less than its entries say. */
  #stay() {
    this.#isMoving = false
    this.#held = this.#wanted.length
    this.#settle()
  }

  #settle() {
    if (this.#isMoving || this.#wanted.length === 0) return
    if (this.#held > this.#wanted.length) {
      this.#isMoving = true // the browser answers later, with popstate
      this.#go(this.#wanted.length - this.#held)
      return
    }
    history.replaceState({ depth: this.#held - 1 }, '', this.#wanted[this.#held - 1])
    for (; this.#held < this.#wanted.length; this.#held++)
      history.pushState({ depth: this.#held }, '', this.#wanted[this.#held])
  }
}
