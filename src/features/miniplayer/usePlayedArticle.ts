import { useService, useStore } from '#/base/react'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import type { Article } from '#/model/articles/Article'
import { useArticle } from '#/views/articles/useArticle'

/** The article that the player has, as it is known now. The player says which one it is, and the store what it is called. */
export function usePlayedArticle(): Article | undefined {
  const track = useStore(useService(ArticlePlayer), ({ queue }) => queue.tracks[queue.index])
  return useArticle(track?.articleId ?? '')
}
