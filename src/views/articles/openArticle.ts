import type { PlayedAlbum } from '#/model/articleplayer/PlayQueue'
import type { Article } from '#/model/articles/Article'
import type { Navigator } from '#/ui/navigator'

/**
 * Opens the page on which an article is studied. In a library, its other articles follow.
 *
 * @param isAtRest whether it is silent there; else it begins to play, unless it was left in its middle.
 */
export function openArticle(
  navigator: Pick<Navigator, 'navigateTo'>,
  { id }: Pick<Article, 'id'>,
  album?: PlayedAlbum,
  isAtRest = false,
): Promise<unknown> {
  const query = new URLSearchParams({ id })
  if (isAtRest) query.set('isAtRest', 'true')
  if (album) {
    query.set('albumId', album.id)
    if (album.name) query.set('albumName', album.name)
    if (album.coverImage) query.set('albumCoverImage', album.coverImage)
  }
  return navigator.navigateTo(`/article?${query}`)
}
