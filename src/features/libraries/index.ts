import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const AlbumCreatePage = lazyPage(() => import('./AlbumCreatePage'), 'AlbumCreatePage')
const AlbumDetailPage = lazyPage(() => import('./AlbumDetailPage'), 'AlbumDetailPage')
const ArticleCategoryDetailPage = lazyPage(() => import('./ArticleCategoryDetailPage'), 'ArticleCategoryDetailPage')
const ArticleCategoryListPage = lazyPage(() => import('./ArticleCategoryListPage'), 'ArticleCategoryListPage')
const ArticleSelectorPage = lazyPage(() => import('./ArticleSelectorPage'), 'ArticleSelectorPage')
const FeaturedAlbumsPage = lazyPage(() => import('./FeaturedAlbumsPage'), 'FeaturedAlbumsPage')
const LearningLibraryPage = lazyPage(() => import('./LearningLibraryPage'), 'LearningLibraryPage')
const HomeStudyPage = lazyPage(() => import('./HomeStudyPage'), 'HomeStudyPage')

/** Groups and learning libraries. */
export const libraryRoutes: Routes = {
  '/home/article': (parameters) =>
    createElement(HomeStudyPage, { showBackButton: parameters.get('showBackButton') === 'true' }),
  '/learning-library': (parameters) =>
    createElement(LearningLibraryPage, { initialTab: Number.parseInt(parameters.get('initialTab') ?? '', 10) || 0 }),
  '/featuredAlbums': () => createElement(FeaturedAlbumsPage),
  '/album': (parameters) =>
    createElement(AlbumDetailPage, {
      id: parameters.get('id') ?? '',
      isCollected: parameters.get('autoCollect') === 'true',
      articleId: parameters.get('articleId'),
    }),
  '/editAlbum': (parameters) => createElement(AlbumCreatePage, { id: parameters.get('id') }),
  '/articleCategories': () => createElement(ArticleCategoryListPage),
  '/articleCategory': (parameters) => createElement(ArticleCategoryDetailPage, { id: parameters.get('id') ?? '' }),
  '/selectArticles': (parameters) =>
    createElement(ArticleSelectorPage, {
      kind: parameters.get('kind') === 'album' ? 'album' : 'category',
      id: parameters.get('id') ?? '',
      name: parameters.get('name') ?? '',
    }),
}
