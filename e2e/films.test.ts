import type { Frame, Page } from '@playwright/test'
import { checkAccessibility, expect, test } from './fixture'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const card = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title })

async function openImport(page: Page) {
  await page.goto('/articles')
  await button(page, 'New article').click()
  await page.getByRole('button', { name: 'Film from the web' }).click()
}

async function importFilm(page: Page, address: string) {
  await page.getByRole('textbox', { name: 'Address of the film' }).fill(address)
  await button(page, 'Create article').click()
}

async function openFilm(page: Page, title: string) {
  await expect(card(page, title)).not.toContainText('PROCESSING')
  await card(page, title).getByRole('button').first().click()
  await expect(page.locator('[data-sentence]').first()).toBeVisible()
}

/** The pages that the frames of the app have loaded. */
function followFrames(page: Page) {
  const frames: Frame[] = []
  page.on('framenavigated', (frame) => frame !== page.mainFrame() && frames.push(frame))
  return frames
}

/** Where the film in the frame stands, in seconds; nothing while it rests. */
const seen = (frame: Frame | undefined) =>
  frame?.evaluate(() => {
    const film = document.querySelector('video')
    return film && !film.paused ? film.currentTime : undefined
  })

const sites = [
  ['YouTube', 'https://www.youtube.com/watch?v=tavrino-003'],
  ['Bilibili', '【七只蓝袜子】 https://www.bilibili.com/video/BV1tavrino01?p=3'],
] as const
for (const [site, address] of sites)
  test(`a film of ${site} becomes an article, and goes on at home without being loaded anew`, async ({ page }) => {
    const frames = followFrames(page)
    await openImport(page)
    await checkAccessibility(page)
    await importFilm(page, address)
    await openFilm(page, 'Seven Blue Socks')
    await expect.poll(() => seen(frames[0])).toBeGreaterThan(0)
    await page.locator('[data-sentence="2"]').click()
    await expect(page.locator('li[aria-current="true"]')).toContainText('Every week he loses one sock.')
    await expect(page.locator('li[aria-current="true"]')).toContainText('He looks under the bed.') // it follows the film
    await checkAccessibility(page)

    await page.goBack()
    await page.goBack()
    await expect(page.getByRole('region', { name: 'Player' })).toBeVisible()
    const before = (await seen(frames[0])) ?? Number.NaN
    await expect.poll(() => seen(frames[0])).toBeGreaterThan(before)
    await button(page, 'Expand').click()
    await page.getByRole('region', { name: 'Player' }).getByRole('button', { name: 'Seven Blue Socks' }).click()
    await expect(page.locator('[data-sentence]').first()).toBeVisible()
    await button(page, 'Pause').click()
    await expect.poll(() => seen(frames[0])).toBeUndefined()
    expect(frames).toHaveLength(1)
  })

test('where the site falls silent, a voice says the same, and the text follows it', async ({
  page,
  backend,
  shownTexts,
}) => {
  await openImport(page)
  await importFilm(page, 'https://youtu.be/tavrino-003')
  await expect(card(page, 'Seven Blue Socks')).not.toContainText('PROCESSING')
  backend.behave('/standins/youtube/embed/*', { delayMs: Infinity })
  await openFilm(page, 'Seven Blue Socks')
  await expect.poll(() => shownTexts.some((text) => text.includes('read aloud instead'))).toBe(true)
  await expect(page.locator('li[aria-current="true"]')).toContainText('Seven is a strange number for socks.')
})

test('an address without a film is refused at once', async ({ page, backend }) => {
  await openImport(page)
  await importFilm(page, 'https://example.com/x')
  await expect(page.getByRole('alert')).toHaveText('This is not the address of a film on YouTube or Bilibili.')
  await importFilm(page, 'https://youtu.be/tavrino-999')
  await expect(page.getByRole('alert')).toHaveText('There is no film at this address that can be played here.')
  expect(backend.received('POST /v1/learn/article/createByUrl')).toHaveLength(1)
})
