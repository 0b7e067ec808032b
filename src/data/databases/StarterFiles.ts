import type { Clock } from '#/base/Clock'
import { countBytes } from '#/data/http/countBytes'
import { Exchange } from '#/data/http/Exchange'
import { isPage } from '#/platform/isPage'
import { unpack } from './dictionary/pack'

/** The server has forgotten us, or the network is gone. */
const silenceMs = 30_000

/** Fetches the words that come with the app, and tells how far they are. */
export class StarterFiles {
  readonly #ahead = new Map<string, Promise<Blob | undefined>>()
  readonly #bytes = new Map<string, { readonly received: number; readonly total: number }>()

  /** @param onProgress gets the share of all files that has come, from 0 to 1. */
  constructor(
    private readonly clock: Pick<Clock, 'after'>,
    private readonly password: string,
    private readonly onProgress: (fraction: number) => void,
  ) {}

  /** Begins before somebody asks for them, who has to start first. */
  loadAhead(fileNames: readonly string[]) {
    for (const fileName of fileNames) {
      const file = this.#load(fileName)
      file.catch(() => {}) // whoever asks for it learns of the failure
      this.#ahead.set(fileName, file)
    }
  }

  /** Nothing when no such file comes with the app. */
  load(fileName: string): Promise<Blob | undefined> {
    const file = this.#ahead.get(fileName) ?? this.#load(fileName)
    this.#ahead.delete(fileName) // after a failure, the next question fetches it anew
    return file
  }

  async #load(fileName: string): Promise<Blob | undefined> {
    const exchange = new Exchange(this.clock)
    try {
      const request = fetch(`/assets/db/${fileName}.pack`, { signal: exchange.signal })
      const response = await exchange.step(silenceMs, 'connectionTimeout', request)
      if (response.status === 404 || isPage(response)) return undefined
      if (!response.ok) throw new Error(`HTTP ${response.status}`)
      const total = Number(response.headers.get('content-length'))
      const count = countBytes((received) => this.#count(fileName, received, total))
      this.#count(fileName, 0, total)
      const body = exchange.watch(response, silenceMs).body?.pipeThrough(count)
      const packed = new Uint8Array(await new Response(body).arrayBuffer())
      return new Blob([await unpack(packed, this.password)])
    } catch (error) {
      throw new DOMException(`${fileName}: ${error}`, 'NetworkError')
    }
  }

  #count(fileName: string, received: number, total: number) {
    this.#bytes.set(fileName, { received, total })
    const sum = { received: 0, total: 0 }
    for (const file of this.#bytes.values()) {
      sum.received += file.received
      sum.total += file.total
    }
    if (sum.total > 0) this.onProgress(Math.min(1, sum.received / sum.total))
  }
}
