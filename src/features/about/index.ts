import { createElement } from 'react'
import type { Services } from '#/base/Services'
import type { AppRatingPromptAction } from '#/model/telemetry/AppRatingPromptService'
import { lazyPage, type Navigator, type Routes } from '#/ui/navigator'

const AboutPage = lazyPage(() => import('./AboutPage'), 'AboutPage')
const ContactUsPage = lazyPage(() => import('./ContactUsPage'), 'ContactUsPage')

export const aboutRoutes: Routes = {
  '/about': () => createElement(AboutPage),
  /** With a group of contact channels as argument; without it, all of them. */
  '/contact-us': (_, argument) =>
    createElement(ContactUsPage, { channels: Array.isArray(argument) ? argument : undefined }),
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
