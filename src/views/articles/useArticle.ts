import { useService, useStore } from '#/base/react'
import type { Article } from '#/model/articles/Article'
import { ArticlePollingManager } from '#/model/articles/ArticlePollingManager'
import { ArticleStore } from '#/model/articles/ArticleStore'

/** The article as it is known now; nothing while it isn't. */
export function useArticle(id: string): Article | undefined {
  useService(ArticlePollingManager) // follows what the server is still making
  return useStore(useService(ArticleStore), ({ articles }) => articles.get(id))
}
