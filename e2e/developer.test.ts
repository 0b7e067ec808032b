/*
 * Goes through the pages for developers, which open only after developer mode was turned on.
 * `turnOn` does it by hand with five taps, and the tests that are about something else take
 * `openAsDeveloper` instead. Covered are the floating log button, the test server, the route and
 * icon pages, the page with small trials, the sound wheel and the making of audio from text. Many
 * results are short notices, which are looked up in `shownTexts` because they may be gone from the
 * screen by then.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, openAsDeveloper, test } from './fixture'

async function turnOn(page: Page) {
  await page.goto('/about')
  // At once, since a busy machine needs its time for each of them.
  await page.getByRole('heading', { name: 'About' }).evaluate((heading: HTMLElement) => {
    // All five clicks happen within one call in the page, so no round trip between test and
    // browser can stretch the time between them.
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
  // The screen is 390 by 844, so the button starts at 320, 644.
  await expect.poll(place).toEqual([390 - 70, 844 - 200])

  await button.hover()
  await page.mouse.down()
  // Lets go far beyond the right edge, at 600 on a screen 390 wide. The button has to come back to
  // 340, where it still fits.
  await page.mouse.move(600, 400, { steps: 5 })
  await page.mouse.up()
  await expect.poll(async () => (await place())[0]).toBe(390 - 50)
  // On its side the screen is just 390 high and the button's old height would lie below it, so it
  // has to move up to 340.
  await page.setViewportSize({ width: 844, height: 390 })
  await expect.poll(async () => (await place())[1]).toBe(390 - 50)
  await page.setViewportSize({ width: 390, height: 844 })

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
  // Nothing is pressed to save the address; leaving the page is what stores it.
  await page.getByRole('button', { name: 'Back' }).click()
  const stored = () => page.evaluate(() => JSON.parse(localStorage.profile).devModeProfile)
  await expect.poll(stored).toMatchObject({ testServerEnable: true, testServer: 'test.example.com' })

  await page.goto('/dev')
  await expect(server).toHaveValue('test.example.com')
  await page.getByRole('switch', { name: 'Open developer options' }).click()
  await expect(page.getByRole('button', { name: 'Icon Preview' })).toBeHidden()
  await page.getByRole('button', { name: 'Back' }).click()
  // Turning developer mode off also switches the test server off and clears its address, so it
  // can't come back into use unseen.
  await expect.poll(stored).toMatchObject({ devModeEnable: false, testServerEnable: false, testServer: null })
})

test('the route test opens any page with its query, and the icons can be searched', async ({
  page,
  context,
  shownTexts,
}) => {
  // Needed for reading the clipboard at the end of the test.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openAsDeveloper(page, '/dev/routes')
  await checkAccessibility(page)
  await page.getByRole('button', { name: '跳转 H5 路由' }).click()
  await expect(page.getByRole('heading', { name: '路由H5测试页' })).toBeVisible()
  await page.goBack()
  await page.getByRole('textbox', { name: '路由 path' }).fill('dev/icons')
  // The path comes without its leading slash and the query with a question mark too many. The
  // address opened must still be /dev/icons?a=b.
  await page.getByRole('textbox', { name: 'Query' }).fill('?a=?b')
  await page.getByRole('button', { name: '跳转原生路由' }).click()
  await expect(page).toHaveURL(/\/dev\/icons\?a=b$/)

  // Written in capitals on purpose: the search has to find `tabMineLight` regardless of case.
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
  await streak.click()
  await page.getByRole('button', { name: 'Not Now' }).click()
  await expect(result).toHaveText('rating action: not_now')
  await expect(page.getByRole('dialog')).toBeHidden()
  // The dialog must come again right after "Not Now". If the trial were counted like a real
  // request, the earlier answer could keep it away.
  await streak.click()
  await expect(page.getByRole('dialog')).toBeVisible()
  // Closing the dialog with the keyboard is reported as "dismissed", apart from the "not_now" of
  // its button.
  await page.keyboard.press('Escape')
  await expect(result).toHaveText('rating action: dismissed')
  await checkAccessibility(page)
})

test('a finger that circles around the wheel goes through the sound in three turns', async ({ page }) => {
  await openAsDeveloper(page, '/dev/seek')
  const wheel = page.getByRole('slider', { name: 'Demo audio progress' })
  await expect(page.getByText('02:52 / 14:34')).toBeVisible()
  await wheel.locator('..').hover() // it stands still once the page has come in
  const { x = 0, y = 0, width = 0, height = 0 } = (await wheel.locator('..').boundingBox()) ?? {}
  // Angles are in radians around the middle of the wheel, at a distance of 40 pixels from it.
  const turnTo = (angle: number) =>
    page.mouse.move(x + width / 2 + 40 * Math.cos(angle), y + height / 2 + 40 * Math.sin(angle))
  await turnTo(0)
  await page.mouse.down()
  // The circle is made in eight steps of 45 degrees. A single move would end where it began and
  // show no turn at all.
  for (let step = 1; step <= 8; step++) await turnTo((step / 8) * 2 * Math.PI)
  // 14:34 are 874 seconds, so one of three turns is worth about 291. From 02:52, which is 172
  // seconds, that leads to 463, or 07:43. The time follows the finger, but is committed only on
  // release.
  await expect(page.getByText('07:43 / 14:34')).toBeVisible()
  await page.mouse.up()
  await expect(page.getByText('Committed: 07:43')).toBeVisible()
  await wheel.press('ArrowRight')
  // An arrow key moves by five seconds and commits at once.
  await expect(page.getByText('Committed: 07:48')).toBeVisible()
  await checkAccessibility(page)
})

test('a text is improved once for each version of it, and spoken once it is long enough', async ({
  page,
  backend,
  shownTexts,
}) => {
  backend.behave('/v1/learn/text/improve', { result: { info: 'The old clock has stopped.' } })
  backend.behave('/v2/tts/create', { result: 'soundtrack/clock.mp3' })
  backend.behave('/assets-host/soundtrack/clock.mp3', { answer: () => new Response('sound'.repeat(100)) })
  await openAsDeveloper(page, '/dev/test')
  await page.getByRole('button', { name: 'createAudio' }).click()
  const text = page.getByRole('textbox')
  // Nine characters, one short of the least allowed. The improved sentence has 26 and passes.
  await text.fill('Old clock')
  await page.getByRole('button', { name: 'Generate Audio' }).click()
  await expect.poll(() => shownTexts).toContain('Please enter the learning content of 10 to 3000 characters')
  await page.getByRole('tab', { name: 'AI Optimization' }).click()
  await expect(text).toHaveValue('The old clock has stopped.')
  await page.getByRole('tab', { name: 'View Original' }).click()
  await expect(text).toHaveValue('Old clock')
  await page.getByRole('tab', { name: 'AI Optimization' }).click()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Generate Audio' }).click()
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect.poll(() => shownTexts).toContain('Generate audio success')
  // The improved text was opened twice with the original unchanged, so the second time has to use
  // the first result.
  expect(backend.received('/v1/learn/text/improve')).toHaveLength(1)
})
