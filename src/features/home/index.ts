import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'
import { HomePage } from './HomePage'

const HomeMinePage = lazyPage(() => import('./HomeMinePage'), 'HomeMinePage')

/** @param stands tells which pages are built: a button appears with the page that it leads to. */
export const homeRoutes = (stands: (address: string) => boolean): Routes => ({
  '/home': () => createElement(HomePage, { stands }),
  '/home/mine': (parameters) =>
    createElement(HomeMinePage, { stands, showBackButton: parameters.get('showBackButton') === 'true' }),
})
