import { checkAccessibility, expect, test } from './fixture'

const words = 'GET /assets-host/dictionary/oskerinGa.word.short.202411071.db.zip'

test('an interrupted download goes on after a reload, and ends with the newest version', async ({ page, backend }) => {
  const repair = backend.behave(words, { breakAfter: 4_000_000 })
  await page.goto('/language')
  await page.getByRole('button', { name: 'Click to download' }).click()
  await expect(page.getByRole('progressbar', { name: 'Offline Dictionary' })).toBeVisible()
  await checkAccessibility(page)
  await expect.poll(() => backend.received(words)).toHaveLength(2) // the second try
  repair()
  const before = backend.received(words).length
  await page.reload()

  await expect(page.getByText('Dictionary updated successfully.')).toBeVisible({ timeout: 30_000 })
  expect(Number(/^bytes=(\d+)-$/.exec(backend.received(words)[before]?.headers.range ?? '')?.[1])).toBeGreaterThan(1e6)
  await page.getByRole('button', { name: 'Enabled' }).click()
  await expect(page.getByText('Currently the latest version')).toBeVisible()
})

test('a broken archive says so and leaves the words as they were', async ({ page, backend }) => {
  backend.behave('GET /assets-host/dictionary/*', { answer: () => new Response('broken'.repeat(100_000)) })
  await page.goto('/language')
  await page.getByRole('button', { name: 'Click to download' }).click()
  await expect(page.getByText('Dictionary update failed.')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Click to download' })).toBeVisible()

  await page.goto('/word/search')
  await page.getByRole('searchbox').fill('appl')
  await expect(page.getByText('apple', { exact: true })).toBeVisible()
})

for (const [locale, apple] of [
  ['zh-CN', '苹果'],
  ['zh-TW', '蘋果'],
] as const)
  test.describe(`on a phone in ${locale}`, () => {
    test.use({ locale })
    test('a new dictionary explains in Chinese', async ({ page }) => {
      await page.goto('/word/search')
      await expect(async () => {
        await page.getByRole('searchbox').fill('')
        await page.getByRole('searchbox').fill('apple')
        await expect(page.getByText(apple).first()).toBeVisible({ timeout: 500 })
      }).toPass()
    })
  })
