import { type ReactNode, useEffect, useState } from 'react'
import { useServices, useStore } from '#/base/react'
import type { Article } from '#/model/articles/Article'
import type { ArticleSentence } from '#/model/articles/ArticleSentence'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import { SharedArticle } from './SharedArticle'

interface SharedArticleViewProps {
  id: string
  /** The page, once the text is there. */
  children: (article: Article, sentences: readonly ArticleSentence[]) => ReactNode
}

export function SharedArticleView({ id, children }: SharedArticleViewProps) {
  const services = useServices()
  const [shared] = useState(() => SharedArticle.open(services, id))
  const { status, article, sentences } = useStore(shared, (state) => state)
  useEffect(() => void shared.load(), [shared])
  if (article) return children(article, sentences)
  return (
    <BasePage leading={<BackIconPanel />}>
      <StatusView status={status} onRetry={() => void shared.load()}>
        {null}
      </StatusView>
    </BasePage>
  )
}
