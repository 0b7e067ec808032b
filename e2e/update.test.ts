/*
 * Publishes versions through the app's configuration and watches what the about page offers. The
 * first two tests are about when the learner is told, the other two about the download, for which
 * the package's address is answered by the test itself. `publish` can be called again while a page
 * is open, and the next tap on Version Update then meets the new details.
 */
import { createHash } from 'node:crypto'
import type { Backend } from '../backend/server'
import packageFile from '../package.json' with { type: 'json' }
import { checkAccessibility, expect, test } from './fixture'

/**
 * The build number is far above the app's own, so this counts as newer. It has no checksum; the
 * test that needs one adds it.
 */
const newer = {
  buildNumber: '999999',
  versionName: '9.19.0',
  details: '- Faster',
  androidUrl: 'https://files.test/app.apk',
}

/**
 * Changes one field and leaves the rest of the usual configuration as it is.
 */
const publish = (backend: Backend, appVersionInfo: object) =>
  backend.behave('/v5/app/config', { change: (usual) => ({ ...usual, appVersionInfo }) })

test('a newer version is offered once a day, and whenever the learner asks', async ({ page, backend, shownTexts }) => {
  publish(backend, newer)
  await page.clock.install()
  await page.goto('/about')
  const configuration = () => page.evaluate(() => JSON.parse(localStorage.profile).appConfigInfo?.appVersionInfo)
  // Waits until the configuration has reached the profile in storage, which outlasts the reload
  // below.
  await expect.poll(configuration).toMatchObject(newer)
  const dialog = page.getByRole('dialog', { name: 'Discover the new version' })
  await expect(dialog).toContainText('9.19.0')
  await expect(dialog).toContainText('Update content')
  // The details are written as a list, `- Faster`, and the dash must have become a list item.
  await expect(dialog.getByRole('listitem')).toHaveText('Faster')
  await checkAccessibility(page)
  // Escape must not close the dialog, for the button in it is clicked next.
  await page.keyboard.press('Escape')
  await dialog.getByRole('button', { name: 'Remind me later' }).click()
  await expect(dialog).toBeHidden()

  // Emptied in place, since the fixture goes on adding to this same array. The texts of the first
  // offer would otherwise fail the check after the reload.
  shownTexts.splice(0)
  await page.reload({ waitUntil: 'networkidle' }) // what is still on its way when the clock jumps would count as lost
  await expect(page.getByRole('button', { name: 'Version Update' })).toBeVisible()
  // Lets ten seconds pass for the page, enough for an offer to show up, without the test waiting
  // that long.
  await page.clock.runFor(10_000)
  expect(shownTexts.join()).not.toContain('Discover the new version')
  await page.getByRole('button', { name: 'Version Update' }).click()
  await expect(dialog).toBeVisible()
  await dialog.getByRole('button', { name: 'Close' }).click()

  // With this type the dialog has no way out: one button, and Escape does nothing.
  publish(backend, { ...newer, upgradeType: 2 })
  await page.getByRole('button', { name: 'Version Update' }).click()
  await expect(dialog.getByRole('button')).toHaveText(['Update now'])
  await page.keyboard.press('Escape')
  await expect(dialog).toBeVisible()
})

test('a learner who has the newest version is told so', async ({ page, backend, shownTexts }) => {
  publish(backend, { ...newer, buildNumber: '1', versionName: packageFile.version })
  await page.goto('/about')
  await page.getByRole('button', { name: 'Version Update' }).click()
  await expect.poll(() => shownTexts).toContain('Currently the latest version')
})

test('the package is downloaded, checked and handed to the phone', async ({ page, backend, shownTexts }) => {
  const app = 'app'.repeat(100)
  // As long as the right package, 300 bytes, but with other content, so only the checksum can tell
  // them apart. The route reads the variable at each request, and changing it later changes the
  // next download.
  let body = app.toUpperCase()
  await page.route(newer.androidUrl, (route) =>
    route.fulfill({ body, headers: { 'access-control-allow-origin': '*' }, contentType: 'application/octet-stream' }),
  )
  publish(backend, { ...newer, androidSha256: createHash('sha256').update(app).digest('hex') })
  await page.goto('/about')
  await page.getByRole('button', { name: 'Version Update' }).click()
  await page.getByRole('button', { name: 'Update now' }).press('Enter')
  await expect.poll(() => shownTexts).toContain('Download failed: The package is damaged')
  body = app
  // Begins to wait before the tap, or the download could start unnoticed.
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Update now' }).press('Enter')
  expect((await download).suggestedFilename()).toBe('app-release.apk')
  await expect(page.getByRole('button', { name: 'Start installation' })).toBeVisible()
})

test('who puts the download away gets it back with another tap', async ({ page, backend }) => {
  let arrive = () => {}
  // Holds the answer back until the test calls `arrive()`, so the dialog can be closed and opened
  // again while the download is surely still going on.
  const arrival = new Promise<void>((done) => {
    arrive = done
  })
  await page.route(newer.androidUrl, async (route) => {
    await arrival
    await route.fulfill({ body: 'app'.repeat(100), headers: { 'access-control-allow-origin': '*' } })
  })
  publish(backend, newer)
  await page.goto('/about')
  await page.getByRole('button', { name: 'Version Update' }).click()
  const download = page.getByRole('dialog', { name: 'Downloading...' })
  await page.getByRole('button', { name: 'Update now' }).click()
  await expect(download).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(download).toBeHidden()
  await page.getByRole('button', { name: 'Update now' }).click()
  await expect(download).toBeVisible()
  arrive()
  await expect(page.getByRole('button', { name: 'Start installation' })).toBeVisible()
  await expect(download).toBeHidden()
})
