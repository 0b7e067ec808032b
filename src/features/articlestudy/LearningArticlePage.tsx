import { useRef } from 'react'
import { useSprintf } from '#/i18n/react'
import type { OpenedAlbum } from '#/model/articleplayer/PlayQueue'
import { Article } from '#/model/articles/Article'
import { EmptyView, StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage, HomeButton } from '#/ui/page'
import { ArticleStudy } from './ArticleStudy'
import { useFreshArticle } from './useFreshArticle'

export interface LearningArticlePageProps {
  id: string
  /** Where it begins: at a sentence that the learner has kept, say. */
  sentenceIndex?: number
  /** It is opened to be seen, and heard only when the learner plays it. */
  isAtRest?: boolean
  /** The library from which it is opened, and whose articles follow. */
  album?: OpenedAlbum
}

/** The page on which an article is heard and read, sentence by sentence. */
export function LearningArticlePage({ id, ...from }: LearningArticlePageProps) {
  const sprintf = useSprintf()
  const { article, missing, retry } = useFreshArticle(id)
  const wasReady = useRef(false) // what is made anew can be studied meanwhile
  if (article?.status === 'DONE') wasReady.current = true
  if (article && wasReady.current) return <ArticleStudy key={id} article={article} {...from} />
  const isGone = missing === 'gone' || (article !== undefined && Article.isClosed(article))
  const hasFailed = missing !== undefined || (article !== undefined && !Article.isLoadingStatus(article))
  return (
    <BasePage leading={<BackIconPanel />} backgroundColor="var(--surface)">
      {isGone ? (
        <EmptyView
          text={sprintf('Article not found')}
          hint={sprintf('It was deleted, or its author no longer shares it.')}
        >
          <HomeButton />
        </EmptyView>
      ) : (
        <StatusView status={hasFailed ? 'failed' : 'loading'} onRetry={() => void retry()}>
          {null}
        </StatusView>
      )}
    </BasePage>
  )
}
