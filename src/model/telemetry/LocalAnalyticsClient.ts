import { unknown } from 'valibot'
import type { Services } from '#/base/Services'
import { HttpManager } from '#/data/http/HttpManager'
import type { AnalyticsClient, AnalyticsEvent } from './SensorsAnalyticsService'

/** Brings events to the API server. */
export class LocalAnalyticsClient implements AnalyticsClient {
  static make = ({ get }: Services) => new LocalAnalyticsClient(get(HttpManager))

  #userId: string | null = null
  readonly #identities = new Map<string, string>()

  constructor(private readonly http: Pick<HttpManager, 'ask'>) {}

  login(userId: string) {
    this.#userId = userId
  }

  bind(key: string, value: string) {
    this.#identities.set(key, value)
  }

  unbind(key: string, value: string) {
    if (this.#identities.get(key) === value) this.#identities.delete(key)
  }

  async send(events: readonly AnalyticsEvent[]) {
    const json = { userId: this.#userId, identities: Object.fromEntries(this.#identities), events }
    const answer = await this.http.ask('/v1/data/report', unknown(), { method: 'POST', json, showError: false })
    return answer.ok || answer.error.kind !== 'unreached'
  }
}
