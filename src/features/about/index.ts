import { createElement } from 'react'
import type { Services } from '#/base/Services'
import type { AppRatingPromptAction } from '#/model/reports/AppRatingPromptService'
import { lazyPage, type Navigator, type Routes } from '#/ui/navigator'

const AboutPage = lazyPage(() => import('./AboutPage'), 'AboutPage')

export const aboutRoutes: Routes = {
  '/about': () => createElement(AboutPage),
}

/** Offers a newer version of the app, if there is one. */
export async function offerUpdate(services: Services) {
  const { checkForUpdate } = await import('./checkForUpdate')
  await checkForUpdate(services)
}

/** Asks for a rating. Nothing comes back when the learner puts the question away. */
export async function askForRating(navigator: Navigator): Promise<AppRatingPromptAction | undefined> {
  const { RatingDialog } = await import('./RatingDialog')
  return navigator.open<AppRatingPromptAction>({
    kind: 'popup',
    content: ({ close }) => createElement(RatingDialog, { onAnswer: close }),
  }).result
}
