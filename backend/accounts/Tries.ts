interface Limit {
  readonly most: number
  readonly periodMs: number
}

/** Counts tries, so that nobody finds a code or a password by trying them all. */
export class Tries {
  readonly #times = new Map<string, number[]>()

  constructor(
    private readonly limit: Limit,
    private readonly clock: { now(): number } = Date,
  ) {}

  /** Counts one more. False when there were too many lately. */
  take(key: string): boolean {
    const now = this.clock.now()
    for (const [other, times] of this.#times)
      if ((times.at(-1) ?? 0) <= now - this.limit.periodMs) this.#times.delete(other)
    if (!this.isFree(key)) return false
    this.#times.set(key, [...this.#recent(key), now])
    return true
  }

  /** Whether there may be one more. */
  isFree(key: string): boolean {
    return this.#recent(key).length < this.limit.most
  }

  /** For one that was right. */
  forget(key: string) {
    this.#times.delete(key)
  }

  #recent(key: string): number[] {
    return (this.#times.get(key) ?? []).filter((time) => time > this.clock.now() - this.limit.periodMs)
  }
}
