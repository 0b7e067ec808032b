import { checkAccessibility, expect, test } from './fixture'

test('a fresh device opens the app in its own language and reports once', async ({ page, backend }) => {
  await page.goto('/')
  await expect(page.getByRole('button', { name: 'Interface Mode' })).toBeVisible()
  await expect(page.locator('html')).toHaveAttribute('lang', 'en')
  await expect.poll(() => backend.received('/v1/app/recordAppStatus')).toHaveLength(1)
  expect(backend.received('/v1/app/recordAppStatus')[0]?.query).toEqual({ status: '1' })
  expect(backend.received('/v5/app/config')).toHaveLength(1)
  await checkAccessibility(page)
})

test.describe('on an Arabic device', () => {
  test.use({ locale: 'ar' })
  test('the app runs from right to left', async ({ page }) => {
    await page.goto('/')
    await expect(page.locator('html')).toHaveAttribute('dir', 'rtl')
  })
})

test('dark mode stays after a reload, whatever the device shows', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Interface Mode' }).click()
  await page.getByRole('switch', { name: 'Follow System' }).click()
  await page.getByRole('button', { name: 'Dark Mode' }).click()
  const background = () => page.evaluate(() => getComputedStyle(document.documentElement).backgroundColor)
  await expect.poll(background).toBe('rgb(26, 27, 35)')
  await checkAccessibility(page)
  await page.reload()
  await expect(page.getByRole('button', { name: 'Dark Mode', pressed: true })).toBeVisible()
  expect(await background()).toBe('rgb(26, 27, 35)')
})

test('another language holds for open pages at once and after a reload', async ({ page }) => {
  await page.goto('/language')
  await page.getByRole('button', { name: 'English' }).first().click()
  await checkAccessibility(page)
  await page.getByRole('button', { name: '日本語' }).click()
  await expect(page.getByRole('heading', { name: 'App 言語' })).toBeVisible()
  await page.reload()
  await expect(page.getByRole('heading', { name: '表示言語' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: '表示モード' })).toBeVisible()
})

test('an unreadable configuration leaves the former one', async ({ page, backend }) => {
  const speechVersion = () =>
    page.evaluate(() => JSON.parse(localStorage.getItem('profile') ?? '{}').appConfigInfo?.serverConfig.ttsVersion)
  const withSpeech = (ttsVersion: string, more = {}) =>
    backend.behave('/v5/app/config', {
      change: (usual) => ({ ...usual, serverConfig: { ...usual.serverConfig, ttsVersion, ...more } }),
    })
  withSpeech('7')
  await page.goto('/')
  await expect.poll(speechVersion).toBe('7')

  withSpeech('8', { audioUrl: undefined })
  await page.reload()
  await expect(page.getByRole('button', { name: 'Interface Mode' })).toBeVisible()
  await expect.poll(() => backend.received('/v5/app/config')).toHaveLength(2)
  await page.getByRole('button', { name: 'Log' }).click()
  await expect(page.getByText('The new configuration is unreadable, the old one stays')).toBeVisible()
  expect(await speechVersion()).toBe('7')
})

test('a start without its texts says so and can be tried again', async ({ page, backend }) => {
  const repair = backend.behave('/assets/l10n/*', { status: 503 })
  await page.goto('/')
  await expect(page.getByRole('heading', { name: 'Tavrino could not start' })).toBeVisible()
  await checkAccessibility(page)
  repair()
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByRole('button', { name: 'Interface Mode' })).toBeVisible()
})
