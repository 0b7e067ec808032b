interface Waiting {
  readonly bytes: number
  readonly begin: () => void
}

/** How much of a network's lies in the memory, and who waits until there is room for more. */
interface Share {
  bytes: number
  readonly waiting: Waiting[]
}

/**
 * What comes with requests lies in the memory until they are answered, and whoever sends slowly leaves it there for minutes. So
 * each network has a share of it, and the next ones wait before they are read.
 */
export class Intake {
  readonly #shares = new Map<string, Share>()

  constructor(private readonly mostBytes: number) {}

  async take<Answer>(network: string, bytes: number, work: () => Promise<Answer>): Promise<Answer> {
    const share = this.#shares.get(network) ?? { bytes: 0, waiting: [] }
    this.#shares.set(network, share)
    await new Promise<void>((begin) => {
      share.waiting.push({ bytes, begin })
      this.#next(share)
    })
    try {
      return await work()
    } finally {
      share.bytes -= bytes
      this.#next(share)
      if (share.bytes === 0) this.#shares.delete(network)
    }
  }

  #next(share: Share) {
    const [next] = share.waiting
    if (!next || (share.bytes > 0 && share.bytes + next.bytes > this.mostBytes)) return
    share.waiting.shift()
    share.bytes += next.bytes
    next.begin()
    this.#next(share)
  }
}
