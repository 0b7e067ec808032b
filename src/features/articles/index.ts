import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const AllArticlesPage = lazyPage(() => import('./AllArticlesPage'), 'AllArticlesPage')
const ArticleSubtitleModifyPage = lazyPage(() => import('./ArticleSubtitleModifyPage'), 'ArticleSubtitleModifyPage')
const CreateArticlePage = lazyPage(() => import('./CreateArticlePage'), 'CreateArticlePage')
const CreateStoryPage = lazyPage(() => import('./CreateStoryPage'), 'CreateStoryPage')
const LearningArticlePage = lazyPage(() => import('./LearningArticlePage'), 'LearningArticlePage')

/** Addresses below "/article/" are links to articles. */
export const articleRoutes: Routes = {
  '/articles': () => createElement(AllArticlesPage),
  '/article': (parameters) => createElement(LearningArticlePage, { id: parameters.get('id') ?? '' }),
  '/editArticle': (parameters) => createElement(ArticleSubtitleModifyPage, { id: parameters.get('id') ?? '' }),
  '/createArticle': () => createElement(CreateArticlePage),
  '/createArticle/story': () => createElement(CreateStoryPage),
}
