import type { AnalyticsEvent } from '#/model/telemetry/SensorsAnalyticsService'
import type { Backend } from '../backend/server'

interface Reported {
  readonly events: readonly AnalyticsEvent[]
}

/** What the app told of its learner, each event once: one whose answer got lost comes again. */
export function trackedEvents(backend: Backend): readonly AnalyticsEvent[] {
  const events = backend.received('POST /v1/data/report').flatMap(({ body }) => (body as Reported).events)
  return [...new Map(events.map((event) => [event.id, event])).values()]
}
