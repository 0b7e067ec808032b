/*
 * Registers the player's route and loads its page by a dynamic import. The argument is spread over
 * the defaults, so one that is missing or isn't an object leaves an empty list, for which the page
 * shows its empty view.
 */
import { createElement } from 'react'
import { isJsonObject } from '#/base/json'
import type { SentencePlayerParams } from '#/model/sentences/SentencePlayerParams'
import { lazyPage, type Routes } from '#/ui/navigator'

const SentencePlayerPage = lazyPage(() => import('./SentencePlayerPage'), 'SentencePlayerPage')

export const sentencePlayerRoutes: Routes = {
  /** With a `SentencePlayerParams` as argument. Gives a `SentencePlayerPopResult`. */
  '/sentence/player': (_, argument) =>
    createElement(SentencePlayerPage, {
      sentences: [],
      sourceMode: 'library',
      ...(isJsonObject(argument) && (argument as Partial<SentencePlayerParams>)),
    }),
}
