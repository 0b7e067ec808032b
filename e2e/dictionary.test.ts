/*
 * Tests the dictionary as a learner meets it: searching, the history of words looked up, and the
 * states in which the words can't be used yet. Searches run against a database file that the
 * browser has to load, and the tests hold that file back, block it or open it in a second tab.
 * What they look for each time is that waiting, failure and an empty result are told apart. The
 * last test takes the whole backend away and expects the same answers.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, holdBack, test } from './fixture'

const field = (page: Page) => page.getByRole('searchbox')
const results = (page: Page) => page.getByRole('main').getByRole('listitem')

test('a search answers while the learner types', async ({ page }) => {
  await page.goto('/word/search')
  await expect(field(page)).toBeFocused()
  await page.keyboard.type('appl')
  await expect(results(page).nth(0)).toContainText('apple n. 苹果')
  await expect(results(page).nth(1)).toContainText('apply v. 申请')
  await checkAccessibility(page)

  // Each letter replaces the words in one step: there is never a moment without any.
  const main = page.getByRole('main')
  // Leaves a mark on the view if the list is empty even between two changes. Looking from the test
  // could miss such a short moment, and the mark stays until it is checked below.
  await main.evaluate((view) =>
    new MutationObserver(() => {
      if (!view.querySelector('li')) view.dataset.flickered = 'true'
    }).observe(view, { childList: true, subtree: true }),
  )
  await page.keyboard.type('i')
  await expect(results(page).first()).toContainText('application')
  await page.keyboard.press('Backspace')
  await expect(results(page).first()).toContainText('apple')
  await expect(main).not.toHaveAttribute('data-flickered')

  for (const [text, expected] of [
    ['went', 'go v. 去'],
    ['ant', 'ant n. 蚂蚁'],
    ['苹果', 'apple n. 苹果'],
    ['recieve', 'receive v. 收到'],
    ['adress', 'address n. 地址'],
  ] as const) {
    // Besides a plain word, these are an irregular form that leads to its base, a Chinese meaning,
    // and two misspellings. "ant" must come first itself, before longer words that begin with it.
    await field(page).fill(text)
    await expect(results(page).first()).toContainText(expected)
  }
  // In an SQL pattern this sign stands for any text. As typed input it must find nothing rather
  // than everything.
  await field(page).fill('%')
  await expect(page.getByText('Search results are empty.')).toBeVisible()
  await expect(results(page)).toHaveCount(0)
  await checkAccessibility(page)
})

test('an online search and the full dictionary are offered for English words that were not found', async ({ page }) => {
  await page.goto('/home/dictionary')
  for (const [text, isOffered] of [
    ['appl', true],
    ['Apple', false],
    ['short-range', true],
    ['没有这个词', false],
    ['xyzzy', true],
  ] as const) {
    await field(page).fill(text)
    // "appl" has suggestions but is no word itself, so the offer appears. "Apple" is found despite
    // its capital, and Chinese text gets no offer even without a result.
    await expect(page.getByRole('button', { name: 'Online Search:' })).toHaveCount(isOffered ? 1 : 0)
  }
  await page.getByRole('button', { name: 'Get the full dictionary' }).click()
  await expect(page.getByRole('button', { name: 'Tens of thousands more words' })).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'Online Search: xyzzy' }).click()
  await expect(page).toHaveURL(/word\?word=/)
})

test('a word that was looked up is remembered until the records are cleared', async ({ page }) => {
  await page.goto('/word/search')
  await field(page).fill('appl')
  await page.getByRole('button', { name: 'apply' }).click()
  await expect(page.getByRole('heading', { name: 'apply' })).toBeVisible()
  await expect(page.getByText('申请').first()).toBeVisible()
  await page.goBack()
  // Not to the search: the word has taken its place.
  await expect(page.getByRole('button', { name: 'Mine' })).toBeVisible()
  await page.waitForTimeout(1000) // nothing tells when the record is in its file, and a new page ends what still writes
  // A full page load, so the entry has to be read from the file and not from the memory of the
  // app.
  await page.goto('/home/dictionary?showBackButton=true')
  await expect(results(page)).toContainText('apply v. 申请')
  await checkAccessibility(page)
  const apply = results(page).getByRole('button', { name: 'apply v. 申请' })
  await apply.click()
  await expect(page.getByText('apply', { exact: true }).first()).toBeHidden() // wholly covered
  await page.goBack()
  // Going back puts the focus on the entry that was opened, so someone using the keyboard goes on
  // from there.
  await expect(apply).toBeFocused()

  const clear = page.getByRole('button', { name: 'Clear', exact: true })
  await clear.click()
  await expect(page.getByText('Are you sure you want to clear all records?')).toBeVisible()
  // Cancelling is tried first, since the single record must still be there for the second attempt
  // to clear.
  await page.getByRole('button', { name: 'CANCEL', exact: true }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(results(page)).toHaveCount(1)
  await clear.click()
  await page.getByRole('button', { name: 'CLEAR', exact: true }).click()
  await expect(page.getByText('No Record')).toBeVisible()
  await page.reload()
  await expect(page.getByText('No Record')).toBeVisible()
})

test('a second tab is told at once that the words are in use, and can take them over', async ({ page, context }) => {
  await page.goto('/word/search')
  await field(page).fill('appl')
  await expect(results(page).first()).toContainText('apple')

  const second = await context.newPage()
  await second.goto('/home/dictionary')
  await expect(second.getByText('Tavrino is open in another tab')).toBeVisible()
  await checkAccessibility(second)
  // Typed while the first tab still holds the words. The text has to wait and be answered after
  // the takeover without being typed again.
  await field(second).fill('went')
  // Watches from before the takeover on, so that a message of failure is noticed even if it shows
  // only for an instant.
  await second.evaluate(() =>
    new MutationObserver(() => {
      if (document.body.textContent.includes('Failed')) document.body.dataset.failed = 'true'
    }).observe(document.body, { childList: true, subtree: true }),
  )
  await second.getByRole('button', { name: 'Use it here' }).click()
  await expect(results(second).first()).toContainText('go v. 去')
  await expect(second.locator('body')).not.toHaveAttribute('data-failed')

  // The tabs change roles: the first one now shows the notice, and taking the words back answers
  // the "appl" still in its field.
  await expect(page.getByText('Tavrino is open in another tab')).toBeVisible()
  await page.getByRole('button', { name: 'Use it here' }).click()
  await expect(results(page).first()).toContainText('apple')
})

test('words that are still on their way are no empty list', async ({ page }) => {
  // The file is held until `arrive` is called, which leaves time to look at the page in between.
  const arrive = await holdBack(page, '**/dict_search.db.pack')
  await page.goto('/word?word=apple')
  await expect(page.getByText('Preparing the dictionary')).toBeVisible()
  await page.goto('/word/search')
  // With an empty field the page shows the history, which really is empty. Once something is
  // typed, the same words would be wrong, and progress has to be shown instead.
  await expect(page.getByText('No Record')).toBeVisible()
  await page.keyboard.type('appl')
  await expect(page.getByRole('progressbar')).toBeVisible()
  await expect(page.getByText('No Record')).toHaveCount(0)
  arrive()
  await expect(results(page).first()).toContainText('apple')
})

test('words that cannot be opened are no empty list, and another attempt may succeed', async ({ page }) => {
  // Set before the page opens, so that the first attempt already fails.
  await page.route(/dict_search\.db/, (route) => route.abort())
  await page.goto('/word/search')
  await expect(page.getByText('Your words could not be opened')).toBeVisible()
  await checkAccessibility(page)
  await page.unroute(/dict_search\.db/)
  // Typed before the retry: the new attempt must open the words and also answer what is in the
  // field.
  await field(page).fill('appl')
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(results(page).first()).toContainText('apple')
})

test.describe('without a network', () => {
  test.use({ serviceWorkers: 'allow' })
  test('the dictionary still answers', async ({ page, backend }) => {
    await page.goto('/word/search')
    await page.evaluate(() => navigator.serviceWorker.ready)
    // A page that was loaded before the service worker became active need not be under its
    // control. Loading it again with the worker ready lets it serve the page.
    await page.reload()
    await expect(field(page)).toBeFocused() // until then the history is on its way through the home page
    // From here on no request can reach the backend, so the page itself, its words and the search
    // all have to come from the browser.
    await backend.close()
    await page.reload()
    await field(page).fill('appl')
    await expect(results(page).first()).toContainText('apple n. 苹果')
    await field(page).fill('went')
    await expect(results(page).first()).toContainText('go v. 去')
  })
})
