import { Clock } from '#/base/Clock'
import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { scrub } from '#/base/scrub'
import { settings } from '#/base/settings'

export interface AnalyticsEvent {
  /** One whose answer got lost comes again. */
  readonly id: string
  readonly event: string
  /** Milliseconds since 1970. */
  readonly time: number
  readonly properties: Readonly<Record<string, unknown>>
}

/** What brings the events away: the service's own client, or ours to the API server. */
export interface AnalyticsClient {
  login(userId: string): void
  bind(key: string, value: string): void
  unbind(key: string, value: string): void
  /** As those of the present learner. Answers with what has to be sent again, which stays theirs. */
  send(events: readonly AnalyticsEvent[]): Promise<readonly AnalyticsEvent[]>
}

const flushIntervalMs = 15_000
const bulkSize = 100
const capacity = 500

/** The app's only door to the analytics service. What is said before its client has started waits for it. */
export class SensorsAnalyticsService {
  static make = ({ get }: Services) =>
    new SensorsAnalyticsService(async () => {
      const url = settings.TAVRINO_ANALYTICS_URL
      if (url) return (await import('./sensorsClient')).startSensors(url)
      const { LocalAnalyticsClient } = await import('./LocalAnalyticsClient')
      return get(LocalAnalyticsClient)
    }, get(Clock))

  #client: Promise<AnalyticsClient> | undefined
  #waiting: readonly AnalyticsEvent[] = []
  #stopWaiting: Off | undefined

  constructor(
    private readonly start: () => Promise<AnalyticsClient>,
    private readonly clock: Pick<Clock, 'now' | 'after'>,
  ) {}

  init(): Promise<AnalyticsClient> {
    this.#client ??= this.start().catch((exception) => {
      this.#client = undefined // its script may be there the next time
      throw exception
    })
    return this.#client
  }

  track(event: string, properties: Readonly<Record<string, unknown>> = {}) {
    const clean = scrub(properties) as AnalyticsEvent['properties']
    const happened: AnalyticsEvent = { id: crypto.randomUUID(), event, time: this.clock.now(), properties: clean }
    this.#waiting = [...this.#waiting, happened].slice(-capacity)
    if (this.#waiting.length >= bulkSize) void this.flush()
    else this.#stopWaiting ??= this.clock.after(flushIntervalMs, () => void this.flush())
  }

  login = (userId: string) => this.#tell((client) => client.login(userId))
  bind = (key: string, value: string) => this.#tell((client) => client.bind(key, value))

  /** Somebody leaves: what is waiting is still theirs. */
  unbind(key: string, value: string): Promise<void> {
    void this.flush()
    return this.#tell((client) => client.unbind(key, value))
  }

  /** Sends now what is waiting. */
  flush(): Promise<void> {
    this.#stopWaiting?.()
    this.#stopWaiting = undefined
    return this.#tell(async (client) => {
      const events = this.#waiting
      this.#waiting = []
      if (events.length > 0) this.#waiting = [...(await client.send(events)), ...this.#waiting].slice(-capacity)
    })
  }

  async #tell(what: (client: AnalyticsClient) => unknown): Promise<void> {
    try {
      await what(await this.init())
    } catch (exception) {
      logWarning('The analytics service could not be reached', { exception })
    }
  }
}
