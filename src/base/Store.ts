export type Off = () => void

/**
 * The base of all state holders: one immutable state object and its listeners. It knows nothing of React, so that a
 * holder can be tested by calling its methods and reading `state`.
 */
export abstract class Store<State extends object> {
  #state: State
  readonly #listeners = new Set<() => void>()
  #stopWatching: Off | undefined

  constructor(initial: State) {
    this.#state = initial
  }

  get state(): State {
    return this.#state
  }

  readonly subscribe = (listener: () => void): Off => {
    this.#listeners.add(listener)
    if (this.#listeners.size === 1) this.#stopWatching = this.watched()
    return () => {
      if (!this.#listeners.delete(listener) || this.#listeners.size > 0) return
      this.#stopWatching?.()
      this.#stopWatching = undefined
    }
  }

  /** Whether somebody looks at the state now. */
  protected get isWatched(): boolean {
    return this.#listeners.size > 0
  }

  /** Changes some values and tells the listeners once; equal values tell nobody. */
  protected update(change: Partial<State>) {
    const keys = Object.keys(change) as (keyof State)[]
    if (keys.every((key) => Object.is(change[key], this.#state[key]))) return
    this.#state = { ...this.#state, ...change }
    for (const listener of [...this.#listeners]) listener()
  }

  /** Work that is only needed while somebody looks: starts with the first listener, ends with the last. */
  protected watched(): Off | undefined {
    return undefined
  }
}

/** A store of a single value, for state that one owner writes and others only watch. */
export class ValueStore<Value> extends Store<{ value: Value }> {
  constructor(value: Value) {
    super({ value })
  }

  get value(): Value {
    return this.state.value
  }

  set value(value: Value) {
    this.update({ value })
  }
}
