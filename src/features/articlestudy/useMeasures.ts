import { useEffect, useState } from 'react'
import { afterDrawing, useService, useServices, useStore } from '#/base/react'
import { ArticleRecordsProvider } from '#/model/articles/ArticleRecordsProvider'
import { useStudySession } from '#/views/studytime/useStudySession'
import { SentenceGapReporter } from './SentenceGapReporter'
import type { Studied } from './Studied'

/** Counts the time of study, remembers what was studied, and tells how well text and sound fit. */
export function useMeasures({ article, sentences, lesson, place }: Studied) {
  const services = useServices()
  const records = useService(ArticleRecordsProvider)
  const isFinished = useStore(lesson, (state) => state.isFinished)
  useStudySession('article_read', isFinished ? undefined : article.id, 'article')

  // biome-ignore lint/correctness/useExhaustiveDependencies: what becomes of it later is no further visit
  useEffect(() => afterDrawing(() => void records.addItem(article)), [records, article.id])

  const [gaps] = useState(() => SentenceGapReporter.open(services, article.id))
  useEffect(() => {
    let from = place.state.index
    return place.subscribe(() => {
      const { index } = place.state
      if (index !== from) gaps.reportSentenceGapTransition(sentences, from, index, lesson.state.mode)
      from = index
    })
  }, [place, gaps, sentences, lesson])
}
