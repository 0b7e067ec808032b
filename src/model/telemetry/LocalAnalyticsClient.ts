import { unknown } from 'valibot'
import type { Services } from '#/base/Services'
import { HttpManager } from '#/data/http/HttpManager'
import type { AnalyticsClient, AnalyticsEvent } from './SensorsAnalyticsService'

/** Brings events to the API server. */
export class LocalAnalyticsClient implements AnalyticsClient {
  static make = ({ get }: Services) => new LocalAnalyticsClient(get(HttpManager))

  /** Another one from a sign-out on: who signs in did what was done before. */
  #learner = { userId: null as string | null, identities: {} as Record<string, string> }
  /** Whose the events are: by the time that the server can be reached, somebody else may use the app. */
  readonly #owners = new WeakMap<AnalyticsEvent, object>()

  constructor(private readonly http: Pick<HttpManager, 'ask'>) {}

  login(userId: string) {
    this.#learner.userId = userId
  }

  bind(key: string, value: string) {
    this.#learner.identities[key] = value
  }

  unbind(key: string, value: string) {
    const { userId, identities } = this.#learner
    const { [key]: known, ...others } = identities
    if (known === value) this.#learner = { userId, identities: others }
  }

  async send(events: readonly AnalyticsEvent[]) {
    for (const event of events) if (!this.#owners.has(event)) this.#owners.set(event, this.#learner)
    const unsent: AnalyticsEvent[] = []
    for (const learner of new Set(events.map((event) => this.#owners.get(event)))) {
      const own = events.filter((event) => this.#owners.get(event) === learner)
      const json = { ...learner, events: own }
      const answer = await this.http.ask('/v1/data/report', unknown(), { method: 'POST', json, showError: false })
      if (!answer.ok && answer.error.kind === 'unreached') unsent.push(...own)
    }
    return unsent
  }
}
