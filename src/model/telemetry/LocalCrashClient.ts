/*
 * Turns exceptions into crash events, completes events with common fields and the breadcrumbs
 * collected so far, and posts them to the API server. An exception goes through captureEvent like
 * any other event, and there the filter may clean it, rebuild it or drop it. A breadcrumb that the
 * filter leaves for a dropped event lands in the same list, so it travels with later reports.
 */
import type { Breadcrumb, ErrorEvent, Event } from '@sentry/browser'
import { unknown } from 'valibot'
import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { scrubText } from '#/base/scrub'
import { HttpManager } from '#/data/http/HttpManager'
import { AppPackageInfo } from '#/model/config/AppPackageInfo'
import type { CrashClient } from './CrashReports'
import { filterSentryHttpClient5xx } from './filterSentryHttpClient5xx'

const mostBreadcrumbs = 100

/** Brings crash reports to the API server, in the form that the real service has. */
export class LocalCrashClient implements CrashClient {
  static make = ({ get }: Services) => new LocalCrashClient(get(HttpManager), get(Clock))

  #breadcrumbs: readonly Breadcrumb[] = []
  #lastException = ''

  constructor(
    private readonly http: Pick<HttpManager, 'ask'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  addBreadcrumb(breadcrumb: Breadcrumb) {
    // Breadcrumb 101 pushes out the oldest one.
    this.#breadcrumbs = [...this.#breadcrumbs, breadcrumb].slice(-mostBreadcrumbs)
  }

  async captureException(exception: unknown) {
    const { name, message, stack = '' } = exception instanceof Error ? exception : new Error(String(exception))
    // With the stack in the text, the same message from another place counts as a new error.
    const text = [name, message, stack].join()
    if (text === this.#lastException) return // it may come with every frame
    // Set before the await, so a repeat is held back even while the first report is still on its
    // way.
    this.#lastException = text
    const values = [{ type: name, value: message }]
    await this.captureEvent({ level: 'error', exception: { values }, extra: { stack: scrubText(stack) } })
  }

  async captureEvent(event: Event) {
    const { appName, appVersion, buildNumber } = AppPackageInfo
    // The event's own fields come after the defaults and win over them, except for `type`.
    const complete: ErrorEvent = {
      event_id: crypto.randomUUID().replaceAll('-', ''),
      timestamp: this.clock.now() / 1000,
      platform: 'javascript',
      environment: 'production',
      release: `${appName}@${appVersion}+${buildNumber}`,
      breadcrumbs: this.#breadcrumbs.map((breadcrumb) => ({ ...breadcrumb })),
      ...event,
      type: undefined,
    }
    const addBreadcrumb = (breadcrumb: Breadcrumb) => this.addBreadcrumb(breadcrumb)
    const sent = await filterSentryHttpClient5xx(complete, undefined, { addBreadcrumb })
    if (sent)
      await this.http.ask('/v1/app/crash-report', unknown(), { method: 'POST', json: { ...sent }, showError: false })
  }
}
