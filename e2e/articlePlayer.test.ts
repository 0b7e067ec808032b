/*
 * Checks how an article's sound goes on away from its own page: in the tab at home, after a
 * reload, around the sound of words, into the next article and without a connection. A script that
 * runs before every page load stores the media element in the window when it is played. `heard`
 * reads that element and `moveTo` sets its time, so neither has anything to work with until a
 * sound has begun. `listenTo` brings a test to the usual starting point: at home, with the article
 * in the tab.
 */
import type { Page } from '@playwright/test'
import { published } from '../backend/articles/published'
import { checkAccessibility, expect, test } from './fixture'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const tab = (page: Page) => page.getByRole('region', { name: 'Player' })

test.beforeEach(({ context }) =>
  // The sound has no place in the page: it is known by its first call.
  context.addInitScript(() => {
    const { play } = HTMLVideoElement.prototype
    // An arrow function would not get the element as `this`. The function is set for video
    // elements alone, so the sound of an audio element is not noticed here. The latest element
    // played replaces the one before.
    HTMLVideoElement.prototype.play = function () {
      Object.assign(window, { media: this })
      return play.call(this)
    }
  }),
)

const titles = ["Yesterday's Rice", 'The Wrong Train'] as const

/** Has the learner hear an article, and then go home. */
async function listenTo(page: Page, title: string) {
  // Loading the address would start the app anew and stop the article of an earlier call, so it is
  // left out when the learner is already at home.
  if (!page.url().endsWith('/home')) await page.goto('/home')
  await page.getByRole('listitem').filter({ hasText: title }).getByRole('button').first().click()
  await expect(page.getByRole('heading', { name: title })).toBeVisible()
  await expect.poll(() => heard(page)).toBeDefined()
  await page.goBack()
  await expect(page.locator('[data-leaving]')).toHaveCount(0) // until then, its own page decides how it goes on
  await expect(tab(page)).toBeVisible()
}

interface Window {
  media?: HTMLVideoElement
}

/** The whole second at which it stands, or nothing while it is silent or on its way. */
const heard = (page: Page) =>
  page.evaluate(() => {
    const { media } = window as Window
    // The duration is NaN until the sound is known, which counts as nothing, just like a missing
    // or paused element. A time of 0 is still a result, so callers ask whether it is defined.
    return media?.duration && !media.paused ? Math.floor(media.currentTime) : undefined
  })

/** Without a seek of the learner's. */
const moveTo = (page: Page, seconds: number) =>
  page.evaluate((seconds) => {
    const { media } = window as Window
    // Negative seconds count from the end: -0.5 in a sound of 60 seconds leads to 59.5, and it
    // soon ends by itself.
    if (media) media.currentTime = seconds < 0 ? media.duration + seconds : seconds
  }, seconds)

test('an article goes on at home and after the next start, and its tab stays where it was put', {
  tag: '@oldest',
}, async ({ page }) => {
  await listenTo(page, titles[0])
  await moveTo(page, 20)
  await button(page, 'Expand').click()
  await expect(tab(page)).toContainText(titles[0])
  await checkAccessibility(page)
  expect(await page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe(titles[0])

  await button(page, 'PlayList').click()
  const list = page.getByRole('dialog')
  await expect(list.getByRole('heading')).toHaveText('Recent Playback (1)')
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
  // Ten places have nine gaps between them. In a window 832 pixels high, a step would be (832 -
  // 112) / 9 = 80 pixels.
  const step = ((page.viewportSize()?.height ?? 0) - 112) / 9 // to the next of ten places
  // The way is split into ten moves, so that the page sees a drag and not a single jump.
  await page.mouse.move(x + width / 2, y + height / 2 - step, { steps: 10 })
  await page.mouse.up()
  await expect.poll(async () => (await box()).y).toBeCloseTo(y - step, 0)

  // The speed is written before the reload, so that the next start finds it. That the element then
  // plays at 1.5 shows that the tab, too, keeps to the stored settings.
  await page.evaluate(() => localStorage.setItem('LearningPlayerSettings', '{"speedMultiplier":"1.5"}'))
  await page.reload()
  await expect(tab(page).getByRole('button', { name: 'Play', exact: true })).toBeVisible()
  await expect.poll(async () => (await box()).y).toBeCloseTo(y - step, 0)
  await tab(page).getByRole('button', { name: 'Play', exact: true }).click()
  await expect.poll(() => heard(page)).toBeDefined()
  expect(await page.evaluate(() => (window as Window).media?.playbackRate)).toBe(1.5)
  await tab(page).getByRole('button', { name: 'Pause' }).click()
  await button(page, 'Expand').click()
  await tab(page).getByRole('button', { name: titles[0] }).click()
  await expect(page.getByRole('heading', { name: titles[0] })).toBeVisible()
  await expect(tab(page)).toHaveCount(0)
  expect(await heard(page)).toBeUndefined()
  await button(page, 'Play').click()
  // The place set by `moveTo` has outlasted the reload and the change from the tab to the
  // article's page; from the beginning it would be less than 20.
  await expect.poll(() => heard(page)).toBeGreaterThanOrEqual(20)
})

test('a word is heard alone, and a list of words takes the place of the article', async ({ page, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['apple', 'banana'] } })
  await listenTo(page, titles[0])

  await button(page, 'Words').click()
  await page.locator('[data-kind="page"]:not([inert])').getByRole('button', { name: 'Play', exact: true }).click()
  await page.evaluate(() => {
    const { media } = window as Window
    // The pause for the word may be too short for a poll to catch, so a listener leaves a lasting
    // mark. It has to be there before the word is tapped.
    media?.addEventListener('pause', () => Object.assign(window, { wasSilent: true }))
  })
  await page.locator('[data-page]:not([inert])').getByRole('button', { name: 'U.S.' }).click()
  await expect.poll(() => page.evaluate(() => 'wasSilent' in window)).toBe(true)
  await expect.poll(() => heard(page)).toBeDefined()

  // The name may also come from a label. The filter leaves out buttons that merely show a sign and
  // keeps the one with the word written on it.
  await button(page, 'Play').filter({ hasText: 'Play' }).click()
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe('apple')
  expect(await heard(page)).toBeUndefined()
  await page.goBack()
  await page.goBack()
  await expect(button(page, 'Play')).toBeVisible()
  await button(page, 'Play').click()
  await expect.poll(() => heard(page)).toBeDefined()
})

test('whole plays count, and the article before follows', async ({ page, backend }) => {
  // The second article is heard last, so the first is the one before it. When that has ended as
  // well, nothing follows and the button offers Play again.
  for (const title of titles) await listenTo(page, title)
  const plays = () => backend.received('POST /v4/learn/article/play/complete').map(({ body }) => body)
  await moveTo(page, -0.5)
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe(titles[0])
  await expect.poll(() => heard(page)).toBeDefined()
  // The first play has to be counted before the second is brought to its end, so that each count
  // belongs to one article.
  await expect.poll(() => plays().length).toBe(1)
  await moveTo(page, -0.5)
  await expect.poll(() => plays().length).toBe(2)
  await expect(button(page, 'Play')).toBeVisible()
})

test('in a tunnel it waits, says so, and goes on', async ({ page, context, backend, shownTexts }) => {
  const article = [...published.values()].find(({ title }) => title === titles[0])
  const sound = `/assets-host/articles/${article?.id}/${article?.revision}.mp3`
  const leaveTunnel = backend.behave(sound, { breakAfter: 0 })
  // One request gets a part of the sound, enough to begin with. Those after it break off at once
  // until `leaveTunnel` is called, so the sound can't simply be loaded to its end.
  backend.behave(sound, { breakAfter: 100_000, times: 1 })
  await page.goto(`/article?id=${article?.id}`)
  await expect.poll(() => heard(page)).toBeDefined()
  await context.setOffline(true)
  await expect.poll(() => shownTexts).toContain('No connection. It goes on as soon as there is one.')
  const place = await page.evaluate(() => Number(JSON.parse(localStorage.global_player_state_v3).positionMs))
  leaveTunnel()
  await context.setOffline(false)
  // The stored place is in milliseconds and `heard` gives whole seconds: 4300 becomes 4. Starting
  // over from 0 would not do once a second has been heard.
  await expect.poll(() => heard(page)).toBeGreaterThanOrEqual(Math.floor(place / 1000))
})

test('an article whose sound never came is read in a tunnel, and says how it is heard there', async ({
  page,
  context,
  shownTexts,
}) => {
  const advice = page.getByText('What you have heard once also plays offline.')
  await page.goto('/articles')
  const open = () => page.getByRole('listitem').filter({ hasText: titles[0] }).getByRole('button').first().click()
  // The text comes while the sound fails, so the first visit leaves an article that can be read
  // offline but not heard.
  await page.route('**/assets-host/articles/**.mp3', (route) => route.abort())
  await open()
  await expect(page.getByText('Is there some cold rice from yesterday in your fridge?')).toBeVisible()
  await page.goBack()
  await context.setOffline(true)
  await open()
  await expect(advice).toBeVisible()
  await button(page, 'Play').click()
  await expect.poll(() => shownTexts).toContain('Network is disconnected, please check your current network status')
  // The block is lifted before the connection returns, so that a new attempt at loading the sound
  // can succeed at once.
  await page.unroute('**/assets-host/articles/**.mp3')
  await context.setOffline(false)
  await expect(advice).toBeHidden()
  await button(page, 'Play').click()
  await expect.poll(() => heard(page)).toBeDefined()
})
