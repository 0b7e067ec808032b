import { useService, useStore } from '#/base/react'
import type { Article } from '#/model/articles/Article'
import { ArticleStore } from '#/model/articles/ArticleStore'

/** The article as it is known now; nothing while it isn't. */
export function useArticle(id: string): Article | undefined {
  return useStore(useService(ArticleStore), ({ articles }) => articles.get(id))
}
