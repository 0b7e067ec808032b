import type { BrowserContext } from '@playwright/test'
import type { Settings } from '../settings'

/** The app as it were if it had been built with these settings. */
export async function changeSettings(context: BrowserContext, settings: Partial<Settings>) {
  await context.route('**/assets/index-*.js', async (route) => {
    const response = await route.fetch()
    let body = await response.text()
    for (const [name, value] of Object.entries(settings))
      body = body.replace(new RegExp(`${name}:(["'\`]).*?\\1`), () => `${name}:${JSON.stringify(value)}`)
    await route.fulfill({ response, body })
  })
}
