import { useRef } from 'react'
import type { OpenedAlbum } from '#/model/articleplayer/PlayQueue'
import { Article } from '#/model/articles/Article'
import { StatusView } from '#/ui/list'
import { BackIconPanel, BasePage } from '#/ui/page'
import { ArticleStudy } from './ArticleStudy'
import { useFreshArticle } from './useFreshArticle'

export interface LearningArticlePageProps {
  id: string
  /** Where it begins: at a sentence that the learner has kept, say. */
  sentenceIndex?: number
  /** The library from which it is opened, and whose articles follow. */
  album?: OpenedAlbum
}

/** The page on which an article is heard and read, sentence by sentence. */
export function LearningArticlePage({ id, ...from }: LearningArticlePageProps) {
  const { article, isMissing, retry } = useFreshArticle(id)
  const wasReady = useRef(false) // what is made anew can be studied meanwhile
  if (article?.status === 'DONE') wasReady.current = true
  if (article && wasReady.current) return <ArticleStudy key={id} article={article} {...from} />
  const hasFailed = isMissing || (article !== undefined && !Article.isLoadingStatus(article))
  return (
    <BasePage leading={<BackIconPanel />} backgroundColor="var(--surface)">
      <StatusView status={hasFailed ? 'failed' : 'loading'} onRetry={() => void retry()}>
        {null}
      </StatusView>
    </BasePage>
  )
}
