import { createElement } from 'react'
import { isJsonObject } from '#/base/json'
import { lazyPage, type Routes } from '#/ui/navigator'
import { NotFoundPage } from '#/ui/page'
import type { GlossaryWordListParams } from './GlossaryWordListPage'

const HomeGlossaryPage = lazyPage(() => import('./HomeGlossaryPage'), 'HomeGlossaryPage')
const ImportWordsPage = lazyPage(() => import('./ImportWordsPage'), 'ImportWordsPage')
const GlossaryBookListPage = lazyPage(() => import('./GlossaryBookListPage'), 'GlossaryBookListPage')
const GlossaryWordListPage = lazyPage(() => import('./GlossaryWordListPage'), 'GlossaryWordListPage')
const RelearnCurrentBookPage = lazyPage(() => import('./RelearnCurrentBookPage'), 'RelearnCurrentBookPage')

export const wordBookRoutes: Routes = {
  '/home/glossary': (parameters) =>
    createElement(HomeGlossaryPage, { showBackButton: parameters.get('showBackButton') === 'true' }),
  /** With the id of one of the learner's collections as argument; without it, the one in use. */
  '/glossary/import-words': (_, argument) =>
    createElement(ImportWordsPage, { initialBookId: typeof argument === 'string' ? argument : undefined }),
  '/glossary/book-list': () => createElement(GlossaryBookListPage),
  '/glossary/relearn': () => createElement(RelearnCurrentBookPage),
  /** With `{ book, task }` as argument: the book that is learned, and which words of the day are shown first. */
  '/glossary/word-list': (_, argument) =>
    isJsonObject(argument)
      ? createElement(GlossaryWordListPage, argument as unknown as GlossaryWordListParams)
      : createElement(NotFoundPage),
}
