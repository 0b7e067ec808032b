import type { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import type { Navigator } from '#/ui/navigator'

/** Opens the page of a library, at one of its articles if wanted. */
export function openAlbum(
  navigator: Pick<Navigator, 'navigateTo'>,
  { id }: Pick<ArticleAlbum, 'id'>,
  articleId?: string,
): Promise<unknown> {
  const query = new URLSearchParams({ id, ...(articleId && { articleId }) })
  return navigator.navigateTo(`/album?${query}`)
}
