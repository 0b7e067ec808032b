import type { Clock } from '#/base/Clock'
import { Exchange } from '#/data/http/Exchange'
import type { DomainConfig } from './domains'

export interface DomainTestResult {
  /** The tested address. */
  readonly domain: string
  /** Milliseconds until the whole answer was there, or until it failed. */
  readonly responseTime: number
  readonly isAvailable: boolean
  readonly statusCode?: number
  readonly errorMessage?: string
  readonly responseHeaders?: Readonly<Record<string, string>>
  /** How many bytes came. */
  readonly contentLength?: number
}

const limitMs = 5000

/** Asks an address once and tells how long it took and what came. */
export class DomainTester {
  constructor(
    readonly domains: readonly DomainConfig[],
    private readonly header: { readonly settable: Record<string, string> },
    private readonly clock: Pick<Clock, 'after' | 'ticks'>,
    private readonly send = (url: string, init: RequestInit) => fetch(url, init),
  ) {}

  async testUrl(url: string): Promise<DomainTestResult> {
    const start = this.clock.ticks()
    const exchange = new Exchange(this.clock)
    // The hosts of files have no business with the learner's device.
    const headers = this.domains.some(({ apiPingUrl }) => apiPingUrl === url) ? this.header.settable : {}
    const request = { headers, signal: exchange.signal, cache: 'no-store' } as const
    try {
      const response = await exchange.step(limitMs, 'connectionTimeout', this.send(url, request))
      const { byteLength } = await exchange.watch(response, limitMs).arrayBuffer()
      return {
        domain: url,
        responseTime: this.clock.ticks() - start,
        isAvailable: response.status === 200,
        statusCode: response.status,
        responseHeaders: Object.fromEntries(response.headers),
        contentLength: byteLength,
      }
    } catch (exception) {
      const responseTime = this.clock.ticks() - start
      return { domain: url, responseTime, isAvailable: false, errorMessage: `${exchange.failureKind}: ${exception}` }
    }
  }
}

/** The result as a block of lines for the diagnostics report. A browser shows a page only some of the headers. */
export function describeDomainTest(result: DomainTestResult): string {
  const header = (name: string) => result.responseHeaders?.[name] ?? 'N/A'
  return [
    'Domain Test Result:',
    `  Domain: ${result.domain}`,
    `  Response Time: ${Math.round(result.responseTime)}ms`,
    `  Available: ${result.isAvailable}`,
    `  Status Code: ${result.statusCode ?? null}`,
    `  Content Length: ${result.contentLength ?? 'N/A'}`,
    `  Server Info: ${header('server')}`,
    `  Client IP: ${header('x-real-ip')}`,
    `  Content Type: ${header('content-type')}`,
    `  Last Modified: ${header('last-modified')}`,
    `  ETag: ${header('etag')}`,
    `  Error: ${result.errorMessage ?? 'None'}`,
    '',
  ].join('\n')
}
