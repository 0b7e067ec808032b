import type { Clock } from '#/base/Clock'
import { type SearchExperimentVariant, searchExperimentId } from './SearchExperimentAssignment'
import type { SensorsAnalyticsService } from './SensorsAnalyticsService'

/** What the learner did where a search found nothing. */
export type ZeroResultCtaType = 'feedback_word' | 'switch_source'

const longestQuery = 100

/** Measures the latest search of one search field: whether it helped. */
export class SearchTelemetrySession {
  #query: string | undefined
  #searchSessionId: string | undefined
  #resultCount: number | undefined
  #shownAtMs: number | undefined
  #hasOpenedWord = false

  constructor(
    private readonly analytics: Pick<SensorsAnalyticsService, 'track'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  get query() {
    return this.#query
  }

  trackTriggered(query: string, isEmptyInitial: boolean) {
    this.#query = query
    this.#searchSessionId = `search-${this.clock.now() * 1000}`
    this.#resultCount = undefined
    this.#shownAtMs = undefined
    this.#hasOpenedWord = false
    this.analytics.track('search_triggered', { query, source: 'manual', is_empty_initial: isEmptyInitial })
  }

  /** Results that come after the next search has begun count for nothing. */
  trackResultShown(query: string, latencyMs: number, resultCount: number) {
    if (query !== this.#query) return
    this.#resultCount = resultCount
    this.#shownAtMs = this.clock.now()
    this.analytics.track('search_result_shown', { query, result_count: resultCount, latency_ms: latencyMs })
    if (resultCount === 0) this.analytics.track('search_result_zero', { query })
  }

  trackZeroResultCtaClicked(type: ZeroResultCtaType, variant: SearchExperimentVariant) {
    if (!this.#query || !this.#searchSessionId || this.#resultCount !== 0) return
    this.analytics.track('zero_result_cta_clicked', {
      exp_id: searchExperimentId,
      variant,
      query: this.#query.slice(0, longestQuery),
      cta_type: type,
      result_count: 0,
      search_session_id: this.#searchSessionId,
    })
  }

  /** The learner opens one of the words: the search wasn't in vain. */
  openWord() {
    this.#hasOpenedWord = true
  }

  /** The learner goes on to another search, or leaves. */
  flushAbandonedIfEligible() {
    if (this.#query === undefined || this.#resultCount === undefined || this.#shownAtMs === undefined) return
    if (!this.#hasOpenedWord)
      this.analytics.track('search_abandoned', {
        query: this.#query,
        result_count: this.#resultCount,
        dwell_ms: this.clock.now() - this.#shownAtMs,
      })
    this.#query = undefined
    this.#searchSessionId = undefined
  }
}
