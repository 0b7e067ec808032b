import { type Asker, whoAsks } from './asking'

/** Somebody has so much waiting that more of it would help nobody. */
export class TooMuchWaiting extends Error {}

interface Limits {
  /** How much is at work at once. */
  readonly most: number
  /** How much of it may be one account's. */
  readonly mostOfOne: number
  /** How much may be one network's, where a single piece of work takes long. */
  readonly mostOfNetwork?: number
  /** How much an account may have waiting. */
  readonly mostWaiting: number
}

/** What one account asks from one network, the oldest first. */
interface Line {
  readonly network: string
  readonly account: string
  readonly waiting: (() => void)[]
}

/**
 * Whoever asks for much waits in a line of their own: turns go round the networks, since accounts cost nothing, and round the
 * accounts of each.
 */
export class Turns {
  /** Those in which somebody waits. */
  readonly #lines = new Map<string, Line>()
  /** By account and by network. */
  readonly #atWork = new Map<string, number>()
  #atWorkCount = 0
  /** When each network and account had its last turn. */
  readonly #last = new Map<string, number>()
  #count = 0

  constructor(private readonly limits: Limits) {}

  async take<Answer>(work: () => Promise<Answer>, asker?: Pick<Asker, 'network' | 'account'>): Promise<Answer> {
    const leave = await this.enter(asker)
    try {
      return await work()
    } finally {
      leave()
    }
  }

  /** For work that is no function. Whoever has entered has to leave. */
  async enter({ network, account }: Pick<Asker, 'network' | 'account'> = whoAsks()): Promise<() => void> {
    const name = `${network} ${account}`
    const line = this.#lines.get(name) ?? { network, account, waiting: [] }
    if (account && line.waiting.length >= this.limits.mostWaiting)
      throw new TooMuchWaiting(`${account} has ${line.waiting.length} waiting already`)
    this.#lines.set(name, line)
    await new Promise<void>((begin) => {
      line.waiting.push(begin)
      this.#next()
    })
    return () => {
      this.#countWork(line, -1)
      this.#next()
    }
  }

  #next() {
    if (this.#lines.size === 0) this.#last.clear()
    if (this.#atWorkCount >= this.limits.most) return
    let next: Line | undefined
    for (const line of this.#lines.values())
      if (this.#isFree(line) && (!next || this.#compare(line, next) < 0)) next = line
    if (!next) return
    const { account, network, waiting } = next
    const begin = waiting.shift()
    if (waiting.length === 0) this.#lines.delete(`${network} ${account}`)
    this.#count++
    for (const name of [`network ${network}`, account]) this.#last.set(name, this.#count)
    this.#countWork(next, 1)
    begin?.()
  }

  #isFree({ account, network }: Line): boolean {
    const { mostOfOne, mostOfNetwork = Number.POSITIVE_INFINITY } = this.limits
    const has = (name: string, most: number) => (this.#atWork.get(name) ?? 0) >= most
    return !(account && has(account, mostOfOne)) && !(network && has(`network ${network}`, mostOfNetwork))
  }

  #countWork({ account, network }: Line, change: 1 | -1) {
    this.#atWorkCount += change
    for (const name of [account, `network ${network}`]) {
      const count = (this.#atWork.get(name) ?? 0) + change
      if (count > 0) this.#atWork.set(name, count)
      else this.#atWork.delete(name)
    }
  }

  /** The one who has waited for longer comes first. */
  #compare(one: Line, other: Line): number {
    const last = (name: string) => this.#last.get(name) ?? 0
    return last(`network ${one.network}`) - last(`network ${other.network}`) || last(one.account) - last(other.account)
  }
}
