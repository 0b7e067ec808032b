/*
 * Loads the offline dictionary from the language page while something goes wrong: a broken
 * connection, no network, a closed tab, full storage or a ruined archive. The tests disturb the
 * download through `backend.behave`, whose result ends the disturbance when called, and watch it
 * through `backend.received` and the texts that came up. The first words, which the search finds
 * without this download, show what must survive a failure.
 */
import { checkAccessibility, expect, test } from './fixture'

const words = 'GET /assets-host/dictionary/oskerinGa.word.short.202411071.db.zip'

test('an interrupted download goes on after a reload, and ends with the newest version', { tag: '@oldest' }, async ({
  page,
  backend,
  shownTexts,
}) => {
  const repair = backend.behave(words, { breakAfter: 4_000_000 })
  await page.goto('/language')
  await page.getByRole('button', { name: 'Click to download' }).click()
  await expect(page.getByRole('progressbar', { name: 'Offline Dictionary' })).toBeVisible()
  await checkAccessibility(page)
  await expect.poll(() => backend.received(words)).toHaveLength(2) // the second try
  repair()
  // The number of requests so far is the index of the first one after the reload: with two before
  // it, the third stands at [2].
  const before = backend.received(words).length
  await page.reload()

  await expect.poll(() => shownTexts).toContain('Dictionary updated successfully.')
  // The new request must ask for the rest of the file: `bytes=4000000-` gives 4000000, while a
  // missing header gives NaN, which fails here just as 0 does.
  expect(Number(/^bytes=(\d+)-$/.exec(backend.received(words)[before]?.headers.range ?? '')?.[1])).toBeGreaterThan(0)
  await page.getByRole('button', { name: 'Enabled' }).click()
  await expect.poll(() => shownTexts).toContain('Currently the latest version')
})

test('in a tunnel the download waits, and goes on by itself', async ({ page, context, backend, shownTexts }) => {
  const hold = backend.behave(words, { breakAfter: 4_000_000 })
  await page.goto('/language')
  await page.getByRole('button', { name: 'Click to download' }).click()
  await expect.poll(() => backend.received(words)).not.toHaveLength(0)
  await context.setOffline(true)
  await expect(page.getByText('Waiting for the network')).toBeVisible()
  await checkAccessibility(page)

  // In another tab the learner reads on.
  const second = await context.newPage()
  // Ends the break while the network is still off, so that what is asked for after the return
  // comes through whole.
  hold()
  await context.setOffline(false)
  await second.goto('/language')
  await second.getByRole('button', { name: 'Click to download' }).click()
  await expect(second.getByText('Tavrino is open in another tab')).toBeVisible()
  // `shownTexts` gathers from both tabs, so it doesn't matter here in which one the message comes
  // up.
  await expect.poll(() => shownTexts).toContain('Dictionary updated successfully.')
})

test('the download of a tab that is closed goes on in another one', async ({ page, context, backend }) => {
  const repair = backend.behave(words, { breakAfter: 4_000_000 })
  await page.goto('/language')
  await page.getByRole('button', { name: 'Click to download' }).click()
  await expect.poll(() => backend.received(words)).not.toHaveLength(0)
  const second = await context.newPage()
  await second.goto('/language')
  await expect(second.getByRole('button', { name: 'Click to download' })).toBeVisible()
  await page.close()
  repair()
  // Only the event is sent; `visibilityState` keeps its value.
  await second.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))) // the learner sees it now
  await expect(second.getByText('Dictionary updated successfully.')).toBeVisible()
})

test('a full phone is named as the reason, and gets its room back', async ({ page, context, backend, shownTexts }) => {
  await page.goto('/word/search')
  await page.getByRole('searchbox').fill('appl')
  await expect(page.getByText('apple', { exact: true })).toBeVisible() // the first words are there
  const usage = () => page.evaluate(async () => (await navigator.storage.estimate()).usage ?? 0)
  const before = await usage()
  const browser = await context.newCDPSession(page)
  await browser.send('Storage.overrideQuotaForOrigin', { origin: backend.url, quotaSize: before + 8_000_000 })
  await page.goto('/language')
  await page.getByRole('button', { name: 'Click to download' }).click()
  await expect
    .poll(() => shownTexts)
    .toContain('This device has too little free storage. Free some up, then try again.')
  // With 3 MB stored before, the limit here is 7 MB and the quota 11 MB: a part of the download
  // that had filled the quota and stayed would fail this.
  await expect.poll(usage).toBeLessThan(before + 4_000_000) // the first words are 2 MB more by then
})

test('a broken archive says so and leaves the words as they were', async ({ page, backend, shownTexts }) => {
  // These 600,000 bytes arrive whole and with status 200, so it is the content that has to be
  // found wrong, not the transfer.
  backend.behave('GET /assets-host/dictionary/*', { answer: () => new Response('broken'.repeat(100_000)) })
  await page.goto('/language')
  await page.getByRole('button', { name: 'Click to download' }).click()
  await expect.poll(() => shownTexts).toContain('Dictionary update failed.')
  await expect(page.getByRole('button', { name: 'Click to download' })).toBeVisible()

  await page.goto('/word/search')
  await page.getByRole('searchbox').fill('appl')
  await expect(page.getByText('apple', { exact: true })).toBeVisible()
})

// `test.use` holds for a whole describe block, hence one block per language; the option ends up in
// the stored profile.
for (const [dbLanguage, apple] of [
  ['zh_CN', '苹果'],
  ['zh_TW', '蘋果'],
] as const)
  test.describe(`with a dictionary in ${dbLanguage}`, () => {
    test.use({ dbLanguage })
    test('the first words explain in Chinese', async ({ page }) => {
      await page.goto('/word/search')
      await page.getByRole('searchbox').fill('apple')
      await expect(page.getByText(apple).first()).toBeVisible()
    })
  })
