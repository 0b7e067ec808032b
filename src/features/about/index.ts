import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const AboutPage = lazyPage(() => import('./AboutPage'), 'AboutPage')

export const aboutRoutes: Routes = {
  '/about': () => createElement(AboutPage),
}
