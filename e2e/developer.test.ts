import type { Page } from '@playwright/test'
import { checkAccessibility, expect, openAsDeveloper, test } from './fixture'

async function turnOn(page: Page) {
  await page.goto('/about')
  // At once, since a busy machine needs its time for each of them.
  await page.getByRole('heading', { name: 'About' }).evaluate((heading: HTMLElement) => {
    for (let tap = 0; tap < 5; tap++) heading.click()
  })
}

test('five taps on "About" bring the button that opens the log, and it stays on the screen', async ({
  page,
  shownTexts,
}) => {
  await page.goto('/dev')
  await expect(page).toHaveURL(/\/home$/) // learners get there by no link
  await turnOn(page)
  await expect.poll(() => shownTexts).toContain('Developer options are turned on')
  const button = page.getByRole('button', { name: 'Log' })
  const place = async () => {
    const box = await button.boundingBox()
    return [box?.x, box?.y]
  }
  await expect.poll(place).toEqual([390 - 70, 844 - 200])

  await button.hover()
  await page.mouse.down()
  await page.mouse.move(600, 400, { steps: 5 })
  await page.mouse.up()
  await expect.poll(async () => (await place())[0]).toBe(390 - 50)

  await button.click()
  await expect(page.getByText('Global.init...')).toBeVisible()
  await expect(button).toBeHidden()
  await page.goBack()
  await expect(button).toBeVisible()
})

test('a test server that was typed holds when the page is left, and is forgotten with developer mode', async ({
  page,
}) => {
  await turnOn(page)
  await expect(page.getByRole('button', { name: 'Check Network' })).toBeVisible()
  await checkAccessibility(page)
  await page.goto('/dev')
  const server = page.getByRole('textbox', { name: 'Test Server' })
  await expect(server).toBeDisabled()
  await page.getByRole('switch', { name: 'Test Server' }).click()
  await server.fill('test.example.com')
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Back' }).click()
  const stored = () => page.evaluate(() => JSON.parse(localStorage.profile).devModeProfile)
  await expect.poll(stored).toMatchObject({ testServerEnable: true, testServer: 'test.example.com' })

  await page.goto('/dev')
  await expect(server).toHaveValue('test.example.com')
  await page.getByRole('switch', { name: 'Open developer options' }).click()
  await expect(page.getByRole('button', { name: 'Icon Preview' })).toBeHidden()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect.poll(stored).toMatchObject({ devModeEnable: false, testServerEnable: false, testServer: null })
})

test('the route test opens any page with its query, and the icons can be searched', async ({
  page,
  context,
  shownTexts,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openAsDeveloper(page, '/dev/routes')
  await checkAccessibility(page)
  await page.getByRole('textbox', { name: '路由 path' }).fill('dev/icons')
  await page.getByRole('textbox', { name: 'Query' }).fill('?a=?b')
  await page.getByRole('button', { name: '跳转原生路由' }).click()
  await expect(page).toHaveURL(/\/dev\/icons\?a=b$/)

  await page.getByRole('searchbox').fill('TABMINE')
  await expect(page.getByText('Total: 2 icons')).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'tabMineLight' }).click()
  await expect.poll(() => shownTexts).toContain('Copied: tabMineLight')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('tabMineLight')
})

test('the test page encrypts and decrypts, and asks for a rating without counting it', async ({ page }) => {
  await openAsDeveloper(page, '/dev/test')
  const result = page.getByRole('status').first()
  await page.getByRole('button', { name: 'AES Encrypt' }).click()
  await expect(result).toHaveText(/=$/)
  await page.getByRole('button', { name: 'AES Decrypt' }).click()
  await expect(result).toHaveText('1')
  const streak = page.getByRole('button', { name: '连续 3 天' })
  await streak.press('Enter') // a second tap, soon after the first, would be taken for a double one
  await page.getByRole('button', { name: 'Not Now' }).press('Enter')
  await expect(result).toHaveText('rating action: not_now')
  await expect(page.getByRole('dialog')).toBeHidden()
  await streak.press('Enter')
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(result).toHaveText('rating action: dismissed')
  await checkAccessibility(page)
})
