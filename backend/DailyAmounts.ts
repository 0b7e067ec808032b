import type { Asker } from './asking'

interface Limits {
  /** For an account with a name. */
  readonly account: number
  /** For the account that a device got by itself, since those cost nothing. */
  readonly nameless?: number
  /** For all who share a network, such as a school or a whole city. */
  readonly network: number
  /** When all of them have had so much, those without a name get no more. */
  readonly namelessNetwork?: number
}

const dayMs = 24 * 60 * 60 * 1000

/** What everybody may have in a day of something that costs money or room: far more than somebody who learns all day needs. */
export class DailyAmounts {
  #day = 0
  #used = new Map<string, number>()

  constructor(
    private readonly limits: Limits,
    private readonly clock: { now(): number } = Date,
  ) {}

  /** Whether there is something left for today. What has begun may go beyond it. */
  isLeft({ network, account, isNamed }: Asker): boolean {
    const { limits } = this
    const [own, shared] = isNamed
      ? [limits.account, limits.network]
      : [limits.nameless ?? limits.account, limits.namelessNetwork ?? limits.network]
    const { get } = this.#today
    return get(account) < own && get(`network ${network}`) < shared
  }

  use({ network, account }: Asker, amount: number) {
    const { get, set } = this.#today
    if (account) set(account, get(account) + amount)
    if (network) set(`network ${network}`, get(`network ${network}`) + amount)
  }

  get #today() {
    const day = Math.floor(this.clock.now() / dayMs)
    if (day !== this.#day) this.#used = new Map()
    this.#day = day
    const used = this.#used
    return { get: (name: string) => used.get(name) ?? 0, set: (name: string, amount: number) => used.set(name, amount) }
  }
}
