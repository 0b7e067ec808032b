import { createElement } from 'react'
import { isJsonObject } from '#/base/json'
import { lazyPage, type Routes } from '#/ui/navigator'
import type { GlossaryTypingParams } from './GlossaryTypingPage'

const GlossaryTypingPage = lazyPage(() => import('./GlossaryTypingPage'), 'GlossaryTypingPage')

export const typingRoutes: Routes = {
  /** With a `GlossaryTypingParams` as argument its words are typed, without one those of the learning book. */
  '/glossary/typing': (_, argument) =>
    createElement(GlossaryTypingPage, isJsonObject(argument) ? (argument as Partial<GlossaryTypingParams>) : {}),
}
