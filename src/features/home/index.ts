import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'
import { HomePage } from './HomePage'

const HomeMinePage = lazyPage(() => import('./HomeMinePage'), 'HomeMinePage')

export const homeRoutes: Routes = {
  '/home': () => createElement(HomePage),
  '/home/mine': (parameters) =>
    createElement(HomeMinePage, { showBackButton: parameters.get('showBackButton') === 'true' }),
}
