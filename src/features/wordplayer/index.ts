import { createElement } from 'react'
import { isJsonObject } from '#/base/json'
import { lazyPage, type Routes } from '#/ui/navigator'
import type { GlossaryPlayerParams } from './GlossaryPlayerPage'

const GlossaryPlayerPage = lazyPage(() => import('./GlossaryPlayerPage'), 'GlossaryPlayerPage')

export const wordPlayerRoutes: Routes = {
  /**
   * With a `GlossaryPlayerParams` as argument its words are heard, with the parameter `book=learning` those of the learning
   * book, else those that the learner collects.
   */
  '/glossary/player': (parameters, argument) =>
    createElement(GlossaryPlayerPage, {
      ...(isJsonObject(argument) && (argument as Partial<GlossaryPlayerParams>)),
      isLearningBook: parameters.get('book') === 'learning',
    }),
}
