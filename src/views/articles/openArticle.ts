import type { Article } from '#/model/articles/Article'
import type { Navigator } from '#/ui/navigator'

/** Opens the page on which an article is studied. */
export const openArticle = (navigator: Pick<Navigator, 'navigateTo'>, { id }: Pick<Article, 'id'>): Promise<unknown> =>
  navigator.navigateTo(`/article?id=${encodeURIComponent(id)}`)
