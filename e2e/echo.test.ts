/*
 * Takes a learner through the exercise of listening to a sentence, recalling it, saying it and
 * comparing the recording, with a microphone that the browser makes up. `openEcho` starts it from
 * an article that is either paused or still playing, and going back must find the article in that
 * same state. One test refuses the microphone instead.
 */
import type { Page } from '@playwright/test'
import { published } from '../backend/articles/published'
import { findBrowser } from '../scripts/browser.mjs'
import { checkAccessibility, expect, test } from './fixture'

// These `launchOptions` replace configured ones instead of being merged with them, so the path of
// the browser has to be given here too. They belong to the worker, which is why they stand at the
// top level and not in a describe block.
test.use({
  permissions: ['microphone'],
  launchOptions: {
    executablePath: findBrowser(),
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  }, // it beeps
})

const kite = [...published.values()].find(({ title }) => title === 'The Red Kite')
/**
 * Without `exact`, 'Play' would also match 'Play your recording'.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const dialog = (page: Page) => page.getByRole('dialog')

async function openEcho(page: Page, { isHeard = false } = {}) {
  await page.goto(`/article?id=${kite?.id}`)
  await expect(page.locator('[data-sentence]').first()).toBeVisible()
  // The article starts to play by itself. Both branches wait for its 'Pause' button, so the
  // exercise does not open before the sound is on.
  if (isHeard) await expect(button(page, 'Pause')).toBeVisible()
  else await button(page, 'Pause').click()
  await button(page, 'Echo').click()
}

test('a learner speaks after the article, sentence by sentence, and hears the own voice', async ({
  page,
  shownTexts,
}) => {
  // Has to come before the page loads, so that the timers of the app run on this clock and can be
  // skipped below.
  await page.clock.install()
  await openEcho(page)
  const previous = dialog(page).getByRole('button', { name: 'Previous' })
  while (await previous.isEnabled()) await previous.click() // on a busy machine the article got further
  await expect(dialog(page)).toContainText('Mia has a red kite.')
  await checkAccessibility(page)
  await button(page, 'Record your voice').click()
  await button(page, 'Stop recording').click()
  await expect(button(page, 'Play your recording')).toBeVisible()

  await button(page, 'Auto Echo').click()
  await expect.poll(() => shownTexts).toContain('Listen to the audio')
  await expect.poll(() => shownTexts).toContain('Recall and understand the content just heard')
  await expect(dialog(page).getByRole('status')).toHaveText('Try to say this sentence')
  // Jumps over the time for speaking; the next jump does the same with the time for comparing,
  // after which the second sentence is due.
  await page.clock.fastForward(10_000)
  await expect(dialog(page).getByRole('status')).toHaveText('Listen to and compare your voice')
  await page.clock.fastForward(10_000)
  await expect(dialog(page)).toContainText('Today the wind is strong.')
  await page.goBack()
  await expect(dialog(page)).toHaveCount(0)
  // Counted from 0, this is the second sentence: the article has moved along with the exercise.
  await expect(page.locator('[data-sentence="1"]')).toHaveAttribute('aria-current', 'true')
  await expect(button(page, 'Play')).toBeVisible()
})

test('an article that is heard goes on after the exercise', async ({ page }) => {
  await openEcho(page, { isHeard: true })
  await expect(dialog(page).getByRole('button', { name: 'Pause' })).toBeVisible()
  await page.goBack()
  await expect(dialog(page)).toHaveCount(0)
  await expect(button(page, 'Pause')).toBeVisible()
})

test('without a microphone the exercise says what it lacks', async ({ page, shownTexts }) => {
  await page.addInitScript(() => {
    // The permission is granted for this whole file, so the refusal is played by replacing the
    // function before the app can call it.
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('Refused', 'NotAllowedError'))
  })
  await openEcho(page)
  await expect.poll(() => shownTexts.some((text) => text.startsWith('Please allow the microphone'))).toBe(true)
  await expect(dialog(page)).toHaveCount(0)
})
