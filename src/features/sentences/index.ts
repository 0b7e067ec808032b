import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const AddSentencePage = lazyPage(() => import('./AddSentencePage'), 'AddSentencePage')
const SentenceLibraryPage = lazyPage(() => import('./SentenceLibraryPage'), 'SentenceLibraryPage')

export const sentenceRoutes: Routes = {
  '/sentence-library': (parameters) =>
    createElement(SentenceLibraryPage, { showBackButton: parameters.get('showBackButton') !== 'false' }),
  '/sentence/add': () => createElement(AddSentencePage),
}
