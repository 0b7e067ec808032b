import type { Clock } from '#/base/Clock'
import { countBytes } from '#/data/http/countBytes'
import { Exchange } from '#/data/http/Exchange'
import type { Host } from '#/data/network/Host'
import { isPage } from '#/platform/isPage'
import { unpack } from './dictionary/pack'

/** The server has forgotten us, or the network is gone. */
const silenceMs = 30_000

/** Fetches the words that come with the app, and tells how far they are. */
export class StarterFiles {
  /** How much of each file has come that is on its way. */
  readonly #fractions = new Map<string, number>()

  /** @param onProgress gets the share that has come of what is on its way, from 0 to 1; nothing once all is there. */
  constructor(
    private readonly clock: Pick<Clock, 'after'>,
    /** Where the app itself comes from. */
    private readonly host: Pick<Host, 'isSilent' | 'await' | 'heard'>,
    private readonly password: string,
    private readonly onProgress: (fraction?: number) => void,
  ) {}

  /** Whether such a file comes with the app. Nobody waits for the file itself. */
  async has(fileName: string): Promise<boolean> {
    const response = await this.#ask(fileName, new Exchange(this.clock, undefined, this.host))
    await response?.body?.cancel()
    return response !== undefined
  }

  /** Nothing when no such file comes with the app. */
  async load(fileName: string): Promise<Blob | undefined> {
    const exchange = new Exchange(this.clock, undefined, this.host)
    this.#count(fileName, 0)
    try {
      const response = await this.#ask(fileName, exchange)
      if (!response) return undefined
      const total = Number(response.headers.get('content-length'))
      const count = countBytes((received) => this.#count(fileName, total > 0 ? received / total : 0))
      const body = exchange.watch(response, silenceMs).body?.pipeThrough(count)
      const packed = new Uint8Array(await new Response(body).arrayBuffer())
      return new Blob([await unpack(packed, this.password)])
    } catch (error) {
      throw new DOMException(`${fileName}: ${error}`, 'NetworkError')
    } finally {
      this.#count(fileName, 1)
    }
  }

  async #ask(fileName: string, exchange: Exchange): Promise<Response | undefined> {
    if (await this.host.isSilent()) throw new Error('Nobody answers')
    const request = fetch(`/assets/db/${fileName}.pack`, { signal: exchange.signal })
    const response = await exchange.step(silenceMs, 'connectionTimeout', request)
    if (response.status === 404 || isPage(response)) return undefined
    if (!response.ok) throw new Error(`HTTP ${response.status}`)
    return response
  }

  #count(fileName: string, fraction: number) {
    this.#fractions.set(fileName, fraction)
    const fractions = [...this.#fractions.values()]
    const sum = fractions.reduce((sum, fraction) => sum + Math.min(1, fraction), 0)
    const isDone = sum === fractions.length
    if (isDone) this.#fractions.clear()
    this.onProgress(isDone ? undefined : sum / fractions.length)
  }
}
