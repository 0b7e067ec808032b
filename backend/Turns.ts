import { type Asker, whoAsks } from './asking'

/** Somebody has so much waiting that more of it would help nobody. */
export class TooMuchWaiting extends Error {}

interface Limits {
  /** How much is at work at once. */
  readonly most: number
  /** How much of it may be one account's. */
  readonly mostOfOne: number
  /** How much an account may have waiting. */
  readonly mostWaiting: number
}

interface Waiting {
  readonly asker: Pick<Asker, 'network' | 'account'>
  readonly begin: () => void
}

/**
 * Whoever asks for much waits in a line of their own: turns go round the networks, since accounts cost nothing, and round the
 * accounts of each.
 */
export class Turns {
  #waiting: Waiting[] = []
  /** By account. */
  readonly #atWork: string[] = []
  /** When each network and account had its last turn. */
  readonly #last = new Map<string, number>()
  #count = 0

  constructor(private readonly limits: Limits) {}

  async take<Answer>(
    work: () => Promise<Answer>,
    asker: Pick<Asker, 'network' | 'account'> = whoAsks(),
  ): Promise<Answer> {
    const { account } = asker
    const own = this.#waiting.filter((other) => account && other.asker.account === account)
    if (own.length >= this.limits.mostWaiting) throw new TooMuchWaiting(`${account} has ${own.length} waiting already`)
    await new Promise<void>((begin) => {
      this.#waiting.push({ asker, begin })
      this.#next()
    })
    try {
      return await work()
    } finally {
      this.#atWork.splice(this.#atWork.indexOf(account), 1)
      this.#next()
    }
  }

  #next() {
    const { most, mostOfOne } = this.limits
    if (this.#waiting.length === 0) this.#last.clear()
    if (this.#atWork.length >= most) return
    const isFree = ({ asker: { account } }: Waiting) =>
      !account || this.#atWork.filter((other) => other === account).length < mostOfOne
    const [next] = this.#waiting.filter(isFree).sort((one, other) => this.#compare(one.asker, other.asker))
    if (!next) return
    const { account, network } = next.asker
    this.#waiting = this.#waiting.filter((other) => other !== next)
    this.#count++
    for (const name of [`network ${network}`, account]) this.#last.set(name, this.#count)
    this.#atWork.push(account)
    next.begin()
  }

  /** The one who has waited for longer comes first. */
  #compare(one: Waiting['asker'], other: Waiting['asker']): number {
    const last = (name: string) => this.#last.get(name) ?? 0
    return last(`network ${one.network}`) - last(`network ${other.network}`) || last(one.account) - last(other.account)
  }
}
