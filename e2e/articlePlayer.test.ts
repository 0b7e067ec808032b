import type { BrowserContext, Page } from '@playwright/test'
import { ask, signIn } from '../backend/ask'
import type { Backend } from '../backend/server'
import type { Article } from '../src/model/articles/Article'
import { checkAccessibility, expect, test } from './fixture'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const tab = (page: Page) => page.getByRole('region', { name: 'Player' })

/** A phone on which two published articles were played, the first of them for five seconds. */
async function openHome(page: Page, context: BrowserContext, backend: Backend): Promise<readonly Article[]> {
  // The sound has no place in the page: it is known by its first call.
  await context.addInitScript(() => {
    const { play } = HTMLVideoElement.prototype
    HTMLVideoElement.prototype.play = function () {
      Object.assign(window, { media: this })
      return play.call(this)
    }
  })
  const token = await signIn(backend, 'somebody else')
  const { result } = await ask(backend, 'GET', '/v4/learn/article/list', { token })
  const articles = (result as { records: Article[] }).records.slice(0, 2)
  await page.goto('/home')
  await expect.poll(() => page.evaluate(() => JSON.parse(localStorage.profile).user?.id)).toBeTruthy()
  await page.evaluate(async (articles) => {
    let folder = await navigator.storage.getDirectory()
    for (const name of ['files', 'documents', 'player'])
      folder = await folder.getDirectoryHandle(name, { create: true })
    const file = await (await folder.getFileHandle('first.json', { create: true })).createWritable()
    await file.write(JSON.stringify(articles))
    await file.close()
    localStorage.global_player_state_v3 = JSON.stringify({
      queue: articles.map(({ id }) => ({ articleId: id })),
      history: articles.map(({ id }) => id),
      currentTrackId: `${articles[0]?.id}_0_-1`,
      positionMs: 5000,
    })
  }, articles)
  await page.reload()
  await expect(tab(page)).toBeVisible()
  return articles
}

interface Window {
  media?: HTMLVideoElement
}

/** The whole second at which it stands, or nothing while it is silent. */
const heard = (page: Page) =>
  page.evaluate(() => {
    const { media } = window as Window
    return media && !media.paused ? Math.floor(media.currentTime) : undefined
  })

test('an article goes on where it stood before the app was closed, and its tab stays where it was put', async ({
  page,
  context,
  backend,
}) => {
  const [article] = await openHome(page, context, backend)
  expect(await heard(page)).toBeUndefined()
  await button(page, 'Expand').click()
  await expect(tab(page)).toContainText(article?.enTitle ?? '')
  await checkAccessibility(page)
  await tab(page).getByRole('button', { name: 'Play', exact: true }).click()
  await expect.poll(() => heard(page)).toBeGreaterThanOrEqual(6)
  expect(await page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe(article?.title)

  await button(page, 'PlayList').click()
  const list = page.getByRole('dialog')
  await expect(list.getByRole('heading')).toHaveText('Recent Playback (2)')
  await expect(tab(page)).toHaveCount(0)
  await checkAccessibility(page)
  await list.getByRole('button', { name: 'Sequential Play' }).click()
  await expect(list.getByRole('button', { name: 'Loop Play' })).toBeVisible()
  await page.goBack()

  const box = async () => (await tab(page).boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  const { x, y, width, height } = await box()
  expect(Math.round(x + width)).toBe(page.viewportSize()?.width)
  await page.mouse.move(x + width / 2, y + height / 2)
  await page.mouse.down()
  const step = ((page.viewportSize()?.height ?? 0) - 112) / 9 // to the next of ten places
  await page.mouse.move(x + width / 2, y + height / 2 - step, { steps: 10 })
  await page.mouse.up()
  await expect.poll(async () => (await box()).y).toBeCloseTo(y - step, 0)

  await page.reload()
  await expect(tab(page).getByRole('button', { name: 'Play', exact: true })).toBeVisible()
  await expect.poll(async () => (await box()).y).toBeCloseTo(y - step, 0)
  await button(page, 'Play').click()
  await expect.poll(() => heard(page)).toBeGreaterThanOrEqual(6)
  await page.getByRole('button', { name: 'Dictionary' }).click()
  await expect(tab(page)).toHaveCount(0)
  expect(await heard(page)).toBeDefined()
})

test('a word is heard alone, and a list of words takes the place of the article', async ({
  page,
  context,
  backend,
}) => {
  await backend.seed({ books: { 'My Vocabulary': ['apple', 'banana'] } })
  await openHome(page, context, backend)
  await button(page, 'Play').click()
  await expect.poll(() => heard(page)).toBeDefined()

  await page.getByRole('button', { name: /^Play Mode/ }).click()
  await page.evaluate(() => {
    const { media } = window as Window
    media?.addEventListener('pause', () => Object.assign(window, { wasSilent: true }))
  })
  await page.locator('[data-page]:not([inert])').getByRole('button', { name: 'U.S.' }).click()
  await expect.poll(() => page.evaluate(() => 'wasSilent' in window)).toBe(true)
  await expect.poll(() => heard(page)).toBeDefined()

  await button(page, 'Play').filter({ hasText: 'Play' }).click()
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe('apple')
  expect(await heard(page)).toBeUndefined()
  await page.goBack()
  await expect(button(page, 'Play')).toBeVisible()
  await button(page, 'Play').click()
  await expect.poll(() => heard(page)).toBeDefined()
})

test('a whole play counts once, and the next article follows', async ({ page, context, backend }) => {
  const [first, second] = await openHome(page, context, backend)
  const plays = () => backend.received('POST /v4/learn/article/play/complete').map(({ body }) => body)
  const skipToEnd = () =>
    page.evaluate(() => {
      const { media } = window as Window
      if (media) media.currentTime = media.duration - 0.5
    })
  await button(page, 'Play').click() // from its middle: it doesn't count
  await expect.poll(() => heard(page)).toBeDefined()
  await skipToEnd()
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe(second?.title)
  await expect.poll(() => heard(page)).toBeDefined()
  expect(plays()).toEqual([])
  await skipToEnd()
  await expect.poll(plays).toEqual([{ id: second?.id, sessionId: expect.any(String) }])
  await expect(button(page, 'Play')).toBeVisible()
  expect(first?.id).not.toBe(second?.id)
})

test('in a tunnel it waits, says so, and goes on', async ({ page, context, backend, shownTexts }) => {
  await openHome(page, context, backend)
  const sound = 'GET /assets-host/articles/*'
  const leaveTunnel = backend.behave(sound, { breakAfter: 0 })
  backend.behave(sound, { breakAfter: 100_000, times: 1 })
  await button(page, 'Play').click()
  await expect.poll(() => heard(page)).toBeDefined()
  await context.setOffline(true)
  await expect.poll(() => shownTexts).toContain('No connection. It goes on as soon as there is one.')
  const place = await page.evaluate(() => Number(JSON.parse(localStorage.global_player_state_v3).positionMs))
  leaveTunnel()
  await context.setOffline(false)
  await expect.poll(() => heard(page)).toBeGreaterThanOrEqual(Math.floor(place / 1000))
})
