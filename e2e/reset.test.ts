/*
 * Sets a language and a theme, resets the app from its storage settings, and checks that the theme
 * and the device id are gone while the messages still come in Japanese.
 */
import { expect, test } from './fixture'

test.use({ locale: 'ja-JP' })

test('a reset forgets everything but the language', async ({ page, shownTexts }) => {
  await page.goto('/settings/interface-mode')
  await page.evaluate(() => localStorage.setItem('locale', 'ja'))
  await page.getByRole('switch').click()
  await page.getByRole('button', { name: 'ダークモード' }).click()
  const deviceId = () => page.evaluate(() => localStorage.getItem('device_id'))
  const before = await deviceId()

  await page.goto('/settings/storage')
  await page.getByRole('button', { name: '初回起動時に戻す' }).click()
  await page.getByRole('button', { name: 'リセット', exact: true }).click()
  await expect.poll(() => shownTexts).toContain('アプリをリセットしています…')
  await expect.poll(() => shownTexts).toContain('アプリをリセットしました')
  await expect(page).toHaveURL(/\/welcome$/)
  await expect(page.locator('html')).not.toHaveAttribute('data-theme')
  // Compared only once the welcome page is there, when the reset has run through.
  expect(await deviceId()).not.toBe(before)
})
