import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const HomeDictionaryPage = lazyPage(() => import('./HomeDictionaryPage'), 'HomeDictionaryPage')
const SearchPage = lazyPage(() => import('./SearchPage'), 'SearchPage')

export const dictionaryRoutes: Routes = {
  '/home/dictionary': (parameters) =>
    createElement(HomeDictionaryPage, { showBackButton: parameters.get('showBackButton') === 'true' }),
  '/word/search': () => createElement(SearchPage, { keyword: '' }),
}
