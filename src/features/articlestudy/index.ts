/*
 * Ties two addresses to their pages and turns the text parameters of a route into props. The code
 * of each page is loaded by a dynamic import, apart from this module.
 */
import { createElement } from 'react'
import { lazyPage, type RouteParameters, type Routes } from '#/ui/navigator'

const LearningArticlePage = lazyPage(() => import('./LearningArticlePage'), 'LearningArticlePage')
const ArticleKnowledgePage = lazyPage(() => import('./ArticleKnowledgePage'), 'ArticleKnowledgePage')

/**
 * The id decides whether there is an album: without it, a name or a cover alone is ignored. Only
 * undefined counts as missing, so an empty id still makes one.
 */
const readAlbum = (parameters: RouteParameters) => {
  const id = parameters.get('albumId')
  return id === undefined
    ? undefined
    : { id, name: parameters.get('albumName'), coverImage: parameters.get('albumCoverImage') }
}

/** Addresses below "/article/" are links to articles. */
export const articleRoutes: Routes = {
  '/article': (parameters) =>
    createElement(LearningArticlePage, {
      id: parameters.get('id') ?? '',
      sentenceIndex:
        parameters.get('sentenceIndex') === undefined ? undefined : Number(parameters.get('sentenceIndex')),
      isAtRest: parameters.get('isAtRest') === 'true',
      album: readAlbum(parameters),
    }),
  '/articleKnowledge': (parameters) => createElement(ArticleKnowledgePage, { id: parameters.get('id') ?? '' }),
}
