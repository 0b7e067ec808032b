import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const AddSentencePage = lazyPage(() => import('./AddSentencePage'), 'AddSentencePage')
const SentenceLibraryPage = lazyPage(() => import('./SentenceLibraryPage'), 'SentenceLibraryPage')

/** @param stands tells which pages are built: a button appears with the page that it leads to. */
export const sentenceRoutes = (stands: (address: string) => boolean): Routes => ({
  '/sentence-library': (parameters) =>
    createElement(SentenceLibraryPage, { stands, showBackButton: parameters.get('showBackButton') !== 'false' }),
  '/sentence/add': () => createElement(AddSentencePage),
})
