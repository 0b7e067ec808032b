import { chromium } from '@playwright/test'
import { test as journey, leaveFirstRun } from '../../e2e/fixture'
import { Stopwatch } from './Stopwatch'

/** A phone with files of its own: without a profile, a browser keeps them where reading takes a hundred times as long. */
export const test = journey.extend<{ stopwatch: Stopwatch }>({
  context: async ({ dbLanguage, baseURL, viewport, locale, launchOptions }, use, info) => {
    const context = await chromium.launchPersistentContext(info.outputPath('phone'), {
      ...launchOptions,
      args: ['--autoplay-policy=no-user-gesture-required'], // as for a learner who has tapped before
      baseURL,
      viewport,
      locale,
      hasTouch: true,
      isMobile: true,
    })
    await leaveFirstRun(context, dbLanguage)
    await use(context)
    await context.close()
  },
  stopwatch: async ({ page }, use, info) => use(await Stopwatch.on(page, info)),
})
