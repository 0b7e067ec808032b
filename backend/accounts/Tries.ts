interface Limit {
  /** For one thing, from one network. */
  readonly most: number
  /** For one thing, from everywhere: so many more that a stranger alone doesn't lock others out of what is theirs. */
  readonly mostOfAll?: number
  readonly periodMs: number
}

/** Counts tries, so that nobody finds a code or a password by trying them all. */
export class Tries {
  readonly #times = new Map<string, number[]>()

  constructor(
    private readonly limit: Limit,
    private readonly clock: { now(): number } = Date,
  ) {}

  /**
   * Counts one more. False when there were too many lately.
   *
   * @param network where it comes from, if that is known.
   */
  take(key: string, network = ''): boolean {
    const now = this.clock.now()
    for (const [other, times] of this.#times)
      if ((times.at(-1) ?? 0) <= now - this.limit.periodMs) this.#times.delete(other)
    if (!this.isFree(key, network)) return false
    for (const counted of [key, `${key} ${network}`]) this.#times.set(counted, [...this.#recent(counted), now])
    return true
  }

  /** Whether there may be one more. */
  isFree(key: string, network = ''): boolean {
    const { most, mostOfAll = most } = this.limit
    return this.#recent(key).length < mostOfAll && this.#recent(`${key} ${network}`).length < most
  }

  /** For one that was right. */
  forget(key: string, network = '') {
    this.#times.delete(`${key} ${network}`)
  }

  #recent(key: string): number[] {
    return (this.#times.get(key) ?? []).filter((time) => time > this.clock.now() - this.limit.periodMs)
  }
}
