import { parseJson } from '#/base/json'
import type { Off } from '#/base/Store'

/**
 * Small values that outlive the app. A text lies in the browser's storage as it is; the other kinds lie there as JSON,
 * so that a value can be read and seeded by hand.
 */
export abstract class Preferences {
  abstract get(key: string): string | undefined
  /** False when there is no room left. */
  abstract set(key: string, value: string): boolean
  abstract remove(key: string): void
  abstract keys(): string[]

  readonly #listeners = new Set<(key: string, isFromElsewhere: boolean) => void>()

  /** Tells of every value that is written or removed, also when another tab has done it. */
  onChange(listener: (key: string, isFromElsewhere: boolean) => void): Off {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  protected tell(key: string, isFromElsewhere = false) {
    for (const listener of [...this.#listeners]) listener(key, isFromElsewhere)
  }

  getJson(key: string): unknown {
    return parseJson(this.get(key) ?? 'null')
  }

  setJson(key: string, value: unknown): boolean {
    return this.set(key, JSON.stringify(value))
  }

  getBoolean(key: string): boolean | undefined {
    const text = this.get(key)
    return text === 'true' ? true : text === 'false' ? false : undefined
  }

  getNumber(key: string): number | undefined {
    const text = this.get(key)
    const value = Number(text)
    return text === undefined || text.trim() === '' || Number.isNaN(value) ? undefined : value
  }
}

export class BrowserPreferences extends Preferences {
  constructor() {
    super()
    window.addEventListener('storage', ({ storageArea, key }) => {
      if (storageArea === localStorage && key !== null) this.tell(key, true)
    })
  }

  get(key: string) {
    return localStorage.getItem(key) ?? undefined
  }

  set(key: string, value: string) {
    try {
      localStorage.setItem(key, value)
    } catch {
      return false
    }
    this.tell(key)
    return true
  }

  remove(key: string) {
    localStorage.removeItem(key)
    this.tell(key)
  }

  keys() {
    return Object.keys(localStorage)
  }
}

export class FakePreferences extends Preferences {
  readonly values: Map<string, string>

  constructor(values: Record<string, string> = {}) {
    super()
    this.values = new Map(Object.entries(values))
  }

  get(key: string) {
    return this.values.get(key)
  }

  set(key: string, value: string) {
    this.values.set(key, value)
    this.tell(key)
    return true
  }

  /** As another tab writes it. */
  setElsewhere(key: string, value: string) {
    this.values.set(key, value)
    this.tell(key, true)
  }

  remove(key: string) {
    this.values.delete(key)
    this.tell(key)
  }

  keys() {
    return [...this.values.keys()]
  }
}
