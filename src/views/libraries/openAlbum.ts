import type { ArticleAlbum } from '#/model/libraries/ArticleAlbum'
import type { Navigator } from '#/ui/navigator'

/** Opens the page of a library. */
export const openAlbum = (navigator: Pick<Navigator, 'navigateTo'>, { id }: Pick<ArticleAlbum, 'id'>) =>
  navigator.navigateTo(`/album?id=${encodeURIComponent(id)}`)
