/*
 * Follows a word search and reports to one telemetry session when a query begins, when its results
 * are there, and when it is given up. The page gets the session for further events, and `openWord`
 * to hand the query on to the page of the word.
 */
import { useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService } from '#/base/react'
import { SearchExperimentContext } from '#/model/telemetry/SearchExperimentContext'
import { SearchTelemetrySession } from '#/model/telemetry/SearchTelemetrySession'
import { SensorsAnalyticsService } from '#/model/telemetry/SensorsAnalyticsService'
import type { WordSearch } from '#/model/words/WordSearch'

/** Measures whether the searches of a page help. `openWord` has to be called before the page of a word opens. */
export function useSearchTelemetry(search: WordSearch) {
  const clock = useService(Clock)
  const analytics = useService(SensorsAnalyticsService)
  const context = useService(SearchExperimentContext)
  const [session] = useState(() => new SearchTelemetrySession(analytics, clock))

  useEffect(() => {
    let followed = ''
    let startedAtMs: number | undefined
    const follow = () => {
      const { status, keyword, words } = search.state
      if (keyword !== followed) {
        // The query before has to be closed while the session still holds it, ahead of the new
        // one.
        session.flushAbandonedIfEligible()
        followed = keyword
        startedAtMs = keyword ? clock.ticks() : undefined
        if (keyword) session.trackTriggered(keyword, words.length === 0)
      } else if (status === 'ready' && startedAtMs !== undefined) {
        // Whole milliseconds: begun at 1000 and ready at 1250.7 gives 250.
        session.trackResultShown(keyword, Math.trunc(clock.ticks() - startedAtMs), words.length)
        startedAtMs = undefined // the same search may be refreshed
      }
    }
    // The search may have a keyword already, which no later change would announce.
    follow()
    const stopFollowing = search.subscribe(follow)
    return () => {
      stopFollowing()
      session.flushAbandonedIfEligible()
    }
  }, [search, session, clock])

  const openWord = () => {
    const query = session.query ?? search.state.keyword
    if (query) context.currentQuery = query
    session.openWord()
  }
  return { session, openWord }
}
