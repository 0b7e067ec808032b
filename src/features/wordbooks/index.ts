import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const HomeGlossaryPage = lazyPage(() => import('./HomeGlossaryPage'), 'HomeGlossaryPage')
const ImportWordsPage = lazyPage(() => import('./ImportWordsPage'), 'ImportWordsPage')

/** @param stands tells which pages are built: a button appears with the page that it leads to. */
export const glossaryRoutes = (stands: (address: string) => boolean): Routes => ({
  '/home/glossary': (parameters) =>
    createElement(HomeGlossaryPage, { stands, showBackButton: parameters.get('showBackButton') === 'true' }),
  /** With the id of one of the learner's collections as argument; without it, the one in use. */
  '/glossary/import-words': (_, argument) =>
    createElement(ImportWordsPage, { initialBookId: typeof argument === 'string' ? argument : undefined }),
})
