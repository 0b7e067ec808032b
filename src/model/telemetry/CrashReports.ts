import type { Breadcrumb, Event } from '@sentry/browser'
import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { settings } from '#/base/settings'

/** What brings the reports away: the service's own client, or ours to the API server. */
export interface CrashClient {
  captureException(exception: unknown): unknown
  captureEvent(event: Event): unknown
  addBreadcrumb(breadcrumb: Breadcrumb): void
}

/** Tells the makers what went wrong. */
export class CrashReports {
  static make = ({ get }: Services) =>
    new CrashReports(async () => {
      const dsn = settings.TAVRINO_CRASH_REPORT_DSN
      if (dsn) return (await import('./sentryClient')).startSentry(dsn)
      const { LocalCrashClient } = await import('./LocalCrashClient')
      return get(LocalCrashClient)
    })

  #client: Promise<CrashClient> | undefined

  constructor(private readonly start: () => Promise<CrashClient>) {}

  /** From now on the client notes what may lead to an error. Without it, it starts with the first report. */
  init() {
    return this.#tell(() => {})
  }

  captureException(exception: unknown) {
    return this.#tell((client) => client.captureException(exception))
  }

  captureEvent(event: Event) {
    return this.#tell((client) => client.captureEvent(event))
  }

  /** A step on the way to a later error. */
  addBreadcrumb(category: string, message: string, data: Readonly<Record<string, unknown>>) {
    return this.#tell((client) =>
      client.addBreadcrumb({ category, message, data: { ...data }, level: 'warning', timestamp: Date.now() / 1000 }),
    )
  }

  /** Never fails: a report of its own failure would follow, and another one. */
  async #tell(what: (client: CrashClient) => unknown): Promise<void> {
    try {
      this.#client ??= this.start()
      await what(await this.#client)
    } catch (exception) {
      this.#client = undefined // its script may be there the next time
      logWarning('A crash report could not be sent', { exception })
    }
  }
}
