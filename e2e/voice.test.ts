/*
 * Listens to what the page really plays, by wrapping the browser's `play`, and compares two taps
 * on the same accent. The server is closed between them, so the second sound has to come from what
 * the app kept.
 */
import type { Page } from '@playwright/test'
import { utf8Encode } from '../src/base/encoding'
import { expect, test } from './fixture'

test.use({ dbLanguage: 'zh_CN' })

/** How many seconds each sound lasted that was heard to its end, from now on. */
async function listen(page: Page): Promise<readonly number[]> {
  const heard: number[] = []
  // This and the script below must be set up before the page is opened, for they take effect in
  // pages loaded afterwards.
  await page.exposeFunction('tellHeard', (seconds: number) => void heard.push(seconds))
  await page.addInitScript(() => {
    const { tellHeard } = window as unknown as { tellHeard(seconds: number): void }
    const { play } = HTMLMediaElement.prototype
    // An ordinary function, not an arrow, because `this` is the element being played.
    HTMLMediaElement.prototype.play = function () {
      // Before the player itself, which then lets go of the sound.
      this.addEventListener('ended', () => tellHeard(this.currentTime), { capture: true })
      return play.call(this)
    }
  })
  return heard
}

test('a word is heard in the accent that was tapped, and again without a server', async ({ page, backend }) => {
  const heard = await listen(page)
  await page.goto(`/word?word=${utf8Encode('apple')}`)
  const british = page.getByRole('button', { name: 'U.K.' })
  await british.click()
  await expect.poll(() => heard).toHaveLength(1)
  expect(heard[0]).toBeGreaterThan(0.3)
  expect(heard[0]).toBeLessThan(1.5)
  const asked = backend.received('/v2/tts/create').map(({ body }) => body)
  expect(asked).toEqual([{ text: 'apple', language: 'en-GB', gender: 'female' }])

  await backend.close()
  await british.click()
  await expect.poll(() => heard).toHaveLength(2)
  // The same length to the last digit, as from the same recording.
  expect(heard[1]).toBe(heard[0])
})
