import { createElement } from 'react'
import { isJsonObject } from '#/base/json'
import { lazyPage, type Routes } from '#/ui/navigator'
import { NotFoundPage } from '#/ui/page'
import type { GlossaryWordListParams } from './GlossaryWordListPage'

const GlossaryBookListPage = lazyPage(() => import('./GlossaryBookListPage'), 'GlossaryBookListPage')
const GlossaryWordListPage = lazyPage(() => import('./GlossaryWordListPage'), 'GlossaryWordListPage')
const RelearnCurrentBookPage = lazyPage(() => import('./RelearnCurrentBookPage'), 'RelearnCurrentBookPage')

export const bookListRoutes: Routes = {
  '/glossary/book-list': () => createElement(GlossaryBookListPage),
  '/glossary/relearn': () => createElement(RelearnCurrentBookPage),
  /** With `{ book, initialStatus }` as argument: one of the learner's books, and whose words are shown first. */
  '/glossary/word-list': (_, argument) =>
    isJsonObject(argument)
      ? createElement(GlossaryWordListPage, argument as unknown as GlossaryWordListParams)
      : createElement(NotFoundPage),
}
