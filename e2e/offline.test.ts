/*
 * Checks that the service worker lets the app start without its server, and that it still becomes
 * ready when part of the code fails to load at first.
 */
import { expect, openAsDeveloper, test } from './fixture'

test.use({ serviceWorkers: 'allow' })

test('once seen, the app starts without a network, at any address', { tag: '@oldest' }, async ({ page, backend }) => {
  await page.goto('/')
  await page.evaluate(() => navigator.serviceWorker.ready)
  // Loads the app once more with the worker active, while the server is still there.
  await page.reload()
  await backend.close()
  await page.reload()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  await openAsDeveloper(page, '/log')
  await expect(page.getByText(/http netFetch error/).first()).toBeVisible() // nobody was troubled with it
  expect(await page.getByRole('status').textContent()).toBe('')
  await page.goto('/language')
  await page.getByRole('button', { name: 'English' }).first().click()
  await page.getByRole('button', { name: '日本語' }).click()
  await expect(page.getByRole('heading', { name: 'アプリの言語' })).toBeVisible()
})

test('it does so also after a first start on which its code got lost for a while', async ({ page, uncaughtErrors }) => {
  // The route reads this flag on each request, so setting it to false ends the outage without
  // touching the route.
  let isLost = true
  await page.route(/\/assets\/(pages|dist)-/, (route) => (isLost ? route.abort() : route.continue()))
  const words = page.waitForEvent('requestfinished', (request) => request.url().includes('dict_word'))
  await page.goto('/')
  await words
  await page.waitForEvent('requestfailed') // for what comes after the words
  isLost = false
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
  // Empties the shared array in place, dropping the errors that the blocked files caused.
  uncaughtErrors.splice(0)
})
