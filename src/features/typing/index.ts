import { createElement } from 'react'
import { isJsonObject } from '#/base/json'
import { lazyPage, type Routes } from '#/ui/navigator'

const GlossaryTypingPage = lazyPage(() => import('./GlossaryTypingPage'), 'GlossaryTypingPage')

export const typingRoutes: Routes = {
  '/glossary/typing': (_, argument) =>
    createElement(GlossaryTypingPage, {
      words: isJsonObject(argument) && Array.isArray(argument.words) ? argument.words : [],
    }),
}
