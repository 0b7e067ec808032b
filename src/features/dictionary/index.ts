/*
 * Maps the paths of the dictionary to their pages, each loaded when it is first needed, and turns
 * the parameters of a path into props.
 */
import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const HomeDictionaryPage = lazyPage(() => import('./HomeDictionaryPage'), 'HomeDictionaryPage')
const SearchPage = lazyPage(() => import('./SearchPage'), 'SearchPage')
const UnifiedSearchPage = lazyPage(() => import('./UnifiedSearchPage'), 'UnifiedSearchPage')
const WordPage = lazyPage(() => import('./WordPage'), 'WordPage')

/**
 * A missing keyword or word becomes an empty text, and only the exact text "true" shows the back
 * button.
 */
export const dictionaryRoutes: Routes = {
  '/home/dictionary': (parameters) =>
    createElement(HomeDictionaryPage, { showBackButton: parameters.get('showBackButton') === 'true' }),
  '/search': (parameters) => createElement(UnifiedSearchPage, { keyword: parameters.getText('keyword') ?? '' }),
  '/word': (parameters) => createElement(WordPage, { word: parameters.getText('word') ?? '' }),
  '/word/search': () => createElement(SearchPage, { keyword: '' }),
}
