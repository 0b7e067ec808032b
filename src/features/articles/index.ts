import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const AllArticlesPage = lazyPage(() => import('./AllArticlesPage'), 'AllArticlesPage')
const ArticleSubtitleModifyPage = lazyPage(() => import('./ArticleSubtitleModifyPage'), 'ArticleSubtitleModifyPage')
const CreateArticlePage = lazyPage(() => import('./CreateArticlePage'), 'CreateArticlePage')
const CreateStoryPage = lazyPage(() => import('./CreateStoryPage'), 'CreateStoryPage')

export const articleListRoutes: Routes = {
  '/articles': (parameters) => createElement(AllArticlesPage, { isWhole: parameters.get('filter') === 'all' }),
  '/editArticle': (parameters) => createElement(ArticleSubtitleModifyPage, { id: parameters.get('id') ?? '' }),
  '/createArticle': () => createElement(CreateArticlePage),
  '/createArticle/story': () => createElement(CreateStoryPage),
}
