/*
 * Takes a cloned voice through its whole life: recorded, renamed, used for an article and deleted.
 * The browser brings its own sound for the microphone, and the page's clock is moved on so that
 * long recordings take about a second. Each step builds on the one before, since the voice made at
 * the start is the one chosen, sent and removed later.
 */
import type { Page } from '@playwright/test'
import { findBrowser } from '../scripts/browser.mjs'
import { checkAccessibility, expect, test } from './fixture'

// The arguments replace the microphone with a made-up one and answer the browser's question for
// permission.
test.use({
  permissions: ['microphone'],
  launchOptions: {
    executablePath: findBrowser(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  }, // it beeps
})

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** Holds the button for so many seconds, of which few pass. */
async function record(page: Page, seconds: number) {
  await button(page, 'Hold to record').hover()
  await page.mouse.down()
  await expect(button(page, 'Release to stop')).toBeVisible()
  await page.waitForTimeout(1000) // of a shorter recording nothing is kept
  // A real second has passed already and is taken off: for 12 seconds the clock jumps 11,000 ms.
  await page.clock.fastForward(seconds * 1000 - 1000)
  await page.mouse.up()
}

test('a learner clones a voice, has articles read in it, and lets it go', async ({ page, backend, shownTexts }) => {
  await page.clock.install()
  await page.goto('/settings/voice')
  await expect(page.getByText('No cloned voices yet')).toBeVisible()
  await button(page, 'Clone My Voice').click()
  await checkAccessibility(page)
  await record(page, 5)
  await expect.poll(() => shownTexts).toContain('Recording too short, please record at least 10 seconds')
  // The recording itself succeeds and only its upload fails. Retry must then send what was
  // recorded, without holding the button again.
  const mend = backend.behave('/v1/app/recording/upload', { status: 500 })
  await record(page, 12)
  await expect(page.getByText('Recording complete: 12 seconds')).toBeVisible()
  mend()
  await button(page, 'Retry').click()

  await expect(page.getByRole('tabpanel')).toContainText(/My Voice\s*Created on \d\d-\d\d/)
  await checkAccessibility(page)
  await button(page, 'More').click()
  await button(page, 'Rename').click()
  await page.getByRole('textbox', { name: 'Enter voice name' }).fill('Deep voice')
  await button(page, 'Confirm').click()
  const voice = page.getByRole('button', { name: 'Deep voice Created on' })
  // A new voice is chosen at once, without a tap on it.
  await expect(voice).toHaveAttribute('aria-pressed', 'true')

  await page.goto('/createArticle')
  await page.getByRole('button', { name: /^Article Voice/ }).click()
  await expect(page.getByRole('dialog', { name: 'Voice' })).toContainText('Deep voice')
  await page.goBack()
  await page.getByRole('textbox').first().fill('The moon is bright tonight.')
  await button(page, 'Create article').click()
  // Undefined until the article has been sent, which the polling below puts up with.
  const sent = () => backend.received('POST /v3/learn/article/create')[0]?.body
  await expect.poll(sent).toMatchObject({ voice: expect.stringContaining('/voice-samples/') })

  await expect(page.getByText('The moon is bright tonight', { exact: true })).toBeVisible()

  await page.goto('/settings/voice')
  await page.getByRole('tabpanel').getByRole('button', { name: 'More' }).click()
  await button(page, 'Delete Voice').click()
  // Exact names also mind capitals, which sets this button apart from Delete Voice.
  await button(page, 'DELETE').click()
  // Joined, because the text may be part of a longer one. With the chosen voice gone, Abigail
  // takes its place.
  await expect.poll(() => shownTexts.join()).toContain('Voice deleted successfully\nAbigail reads your articles now.')
  await page.getByRole('tab', { name: 'Female', exact: true }).click()
  await expect(button(page, 'Abigail')).toHaveAttribute('aria-pressed', 'true')
})
