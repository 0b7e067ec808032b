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
    const { most, periodMs } = this.limit
    const now = this.clock.now()
    for (const [other, times] of this.#times) if ((times.at(-1) ?? 0) <= now - periodMs) this.#times.delete(other)
    const recent = (this.#times.get(key) ?? []).filter((time) => time > now - periodMs)
    if (recent.length >= most) return false
    this.#times.set(key, [...recent, now])
    return true
  }

  /** For one that was right. */
  forget(key: string) {
    this.#times.delete(key)
  }
}
