import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const WordLearningPage = lazyPage(() => import('./WordLearningPage'), 'WordLearningPage')

export const learningRoutes: Routes = {
  '/word-learning': () => createElement(WordLearningPage),
}
