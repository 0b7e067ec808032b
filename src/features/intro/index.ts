import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'
import { IntroWelcomePage } from './IntroWelcomePage'

const IntroProgressFlowPage = lazyPage(() => import('./IntroProgressFlowPage'), 'IntroProgressFlowPage')

export const introRoutes: Routes = {
  '/welcome': () => createElement(IntroWelcomePage),
  '/welcome/questions': () => createElement(IntroProgressFlowPage),
}
