import type { ApiDatabase } from '../ApiDatabase'

interface Limit {
  /** Of what there are tries. */
  readonly name: string
  /** For one thing, from one network. */
  readonly most: number
  /** For one thing, from everywhere: so many more that a stranger alone doesn't lock others out of what is theirs. */
  readonly mostOfAll?: number
  /** Counted from the first one. */
  readonly periodMs: number
}

/** Counts tries, so that nobody finds a code or a password by trying them all. */
export class Tries {
  constructor(
    private readonly db: ApiDatabase,
    private readonly limit: Limit,
    private readonly clock: { now(): number } = Date,
  ) {}

  /**
   * Counts one more. False when there were too many lately.
   *
   * @param network where it comes from, if that is known.
   */
  async take(key: string, network = ''): Promise<boolean> {
    const { most, mostOfAll = most } = this.limit
    return (await this.#count(this.#name(key, network), most)) && this.#count(this.#name(key), mostOfAll)
  }

  /** Whether there may be one more. */
  async isFree(key: string, network = ''): Promise<boolean> {
    const { most, mostOfAll = most } = this.limit
    const [own, all] = [this.#name(key, network), this.#name(key)]
    const full = await this.db.sql`
      select from tries where ends_at > ${this.#now}
      and (key = ${own} and count >= ${most} or key = ${all} and count >= ${mostOfAll})`
    return full.length === 0
  }

  /** For one that was right. Tells how many there were from this network. */
  async forget(key: string, network = ''): Promise<number> {
    const [known] = await this.db.sql<{ count: number }[]>`
      delete from tries where key = ${this.#name(key, network)} returning count`
    return known?.count ?? 0
  }

  /** Some of them turned out to be harmless. */
  async giveBack(key: string, count: number) {
    const names = [this.#name(key, ''), this.#name(key)]
    await this.db.sql`update tries set count = greatest(0, count - ${count}::int) where key = any(${names})`
  }

  /** Of all networks, or of one. */
  #name(key: string, network?: string): string {
    return JSON.stringify([this.limit.name, key, network])
  }

  get #now() {
    return new Date(this.clock.now())
  }

  async #count(name: string, most: number): Promise<boolean> {
    const now = this.#now
    const [counted] = await this.db.sql<{ count: number }[]>`
      insert into tries ${this.db.sql({ key: name, count: 1, endsAt: new Date(now.getTime() + this.limit.periodMs) })}
      on conflict (key) do update set
        count = case when tries.ends_at > ${now} then tries.count + 1 else 1 end,
        ends_at = case when tries.ends_at > ${now} then tries.ends_at else excluded.ends_at end
      where tries.ends_at <= ${now} or tries.count < ${most}
      returning count`
    if (counted?.count === 1) await this.db.sql`delete from tries where ends_at <= ${now}`
    return counted !== undefined
  }
}
