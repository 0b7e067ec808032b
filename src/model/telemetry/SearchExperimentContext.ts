import type { Services } from '#/base/Services'
import { SensorsAnalyticsService } from './SensorsAnalyticsService'

/** The search that led to a word's page. */
export interface SearchPageContextHandle {
  readonly query: string | undefined
}

/** Tells which search a word was found by, so that one that is collected counts for it. */
export class SearchExperimentContext {
  static make = ({ get }: Services) => new SearchExperimentContext(get(SensorsAnalyticsService))

  /** Of the word that is being opened. */
  currentQuery: string | undefined

  constructor(private readonly analytics: Pick<SensorsAnalyticsService, 'track'>) {}

  beginPageContext(): SearchPageContextHandle {
    return { query: this.currentQuery }
  }

  endPageContext({ query }: SearchPageContextHandle) {
    if (query && query === this.currentQuery) this.currentQuery = undefined
  }

  /** The learner has collected the word of the page. */
  trackWordAdded(handle: SearchPageContextHandle, word: string) {
    if (!handle.query) return
    this.analytics.track('word_added_from_search', { query: handle.query, word_id: word })
    this.endPageContext(handle)
  }
}
