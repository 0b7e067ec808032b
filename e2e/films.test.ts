/*
 * Turns films from the web into articles and checks that film and text stay together. An article
 * comes about either through the import dialog or, quicker, through requests to the backend, and
 * is then opened from the list. The frames that the page loads are recorded from the start,
 * because their number shows whether a film was carried from page to page or loaded anew. Where a
 * player is silent or can't be steered, a voice has to read the text instead, and addresses
 * without a film are refused.
 */
import type { Frame, Page } from '@playwright/test'
import { ask, signIn } from '../backend/ask'
import type { Backend } from '../backend/server'
import { changeSettings } from './changeSettings'
import { checkAccessibility, expect, test } from './fixture'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const card = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title })

async function openImport(page: Page) {
  await page.goto('/articles')
  await button(page, 'New article').click()
  await page.getByRole('button', { name: 'Video from the web' }).click()
}

async function importFilm(page: Page, address: string) {
  await page.getByRole('textbox', { name: 'Link to the video' }).fill(address)
  await button(page, 'Create article').click()
}

/** The article of a film that the learner has imported before. */
async function openImported(page: Page, backend: Backend, url: string, title: string) {
  await backend.seed()
  const token = await signIn(backend)
  // 'youtu' is in both youtube.com and youtu.be; what lacks it, such as b23.tv, counts as
  // Bilibili.
  const json = { url, from: url.includes('youtu') ? 'youtube-url' : 'bilibili-url', fromId: '' }
  const { result } = await ask(backend, 'POST', '/v1/learn/article/createByUrl', { json, token })
  const { id } = result as { id: string }
  const find = () => ask(backend, 'GET', `/v4/learn/article/info?id=${id}`, { token })
  // The backend works on the article after it has answered, so the list is opened only once the
  // status says that it is finished.
  await expect.poll(async () => ((await find()).result as { status: string }).status).toBe('DONE')
  await page.goto('/articles')
  await openFilm(page, title)
}

async function openFilm(page: Page, title: string) {
  await expect(card(page, title)).not.toContainText('PROCESSING')
  await card(page, title).getByRole('button').first().click()
  await expect(page.locator('[data-sentence]').first()).toBeVisible()
}

/** The pages that the frames of the app have loaded. */
function followFrames(page: Page) {
  const frames: Frame[] = []
  // The list goes on growing after it is returned. A frame is added at each navigation, so one
  // that loads twice stands in it twice. Call this before the page opens, or the first load is
  // missed.
  page.on('framenavigated', (frame) => frame !== page.mainFrame() && frames.push(frame))
  return frames
}

/** Where the film in the frame stands, in seconds; nothing while it rests. */
const seen = (frame: Frame | undefined) =>
  frame?.evaluate(() => {
    // A missing video gives undefined just like a paused one, so a caller that waits for a number
    // also waits for the player to appear.
    const film = document.querySelector('video')
    return film && !film.paused ? film.currentTime : undefined
  })

/** It plays on at home, and on its page again: the frame is the same one. */
async function takeHomeAndBack(page: Page, frames: readonly Frame[]) {
  // `frames[0]` is read again at each try, since the frame may not have loaded yet when this
  // begins.
  await expect.poll(() => seen(frames[0])).toBeGreaterThan(0)
  await page.locator('[data-sentence="2"]').click()
  const heard = page.locator('li[aria-current="true"]')
  await expect(heard).toContainText('Every week he loses one sock.')
  await expect(heard).toContainText('He looks under the bed.') // it follows the film

  await page.goBack()
  await page.goBack()
  await expect(page.getByRole('region', { name: 'Player' })).toBeVisible()
  const before = (await seen(frames[0])) ?? 0 // it may rest while it moves to the other page
  await expect.poll(() => seen(frames[0])).toBeGreaterThan(before)
  await button(page, 'Expand').click()
  await page.getByRole('region', { name: 'Player' }).getByRole('button', { name: 'Seven Blue Socks' }).click()
  await button(page, 'Pause').click()
  // The frame can still be asked, so undefined means here that the film has stopped.
  await expect.poll(() => seen(frames[0])).toBeUndefined()
  // A single navigation for the whole way there and back: a frame that was built anew or reloaded
  // would have added a second entry.
  expect(frames).toHaveLength(1)
}

test('a film of YouTube becomes an article, and goes on at home without being loaded anew', async ({ page }) => {
  const frames = followFrames(page)
  await openImport(page)
  await checkAccessibility(page)
  await importFilm(page, 'https://www.youtube.com/watch?v=tavrino-003')
  await openFilm(page, 'Seven Blue Socks')
  await takeHomeAndBack(page, frames)
  await checkAccessibility(page)
})

test('so does a part of a film of Bilibili', async ({ page, backend }) => {
  const frames = followFrames(page)
  await openImported(page, backend, 'https://www.bilibili.com/video/BV1tavrino01?p=3', 'Seven Blue Socks')
  await takeHomeAndBack(page, frames)
})

test('where the site falls silent, a voice says the same, and the text follows it', async ({
  page,
  backend,
  shownTexts,
}) => {
  // The player's page is neither delivered nor refused, so no error tells the app about it. This
  // has to be set before the article opens and asks for the player.
  backend.behave('/standins/youtube/embed/*', { delayMs: Infinity })
  await openImported(page, backend, 'https://youtu.be/tavrino-003', 'Seven Blue Socks')
  await expect.poll(() => shownTexts.some((text) => text.includes('read aloud instead'))).toBe(true)
  await expect(page.locator('li[aria-current="true"]')).toContainText('Seven is a strange number for socks.')
})

test('beside a player that can not be steered the text is read aloud, and only one of them is heard', async ({
  page,
  context,
  backend,
}) => {
  // Set before the first page opens. The player is then asked for at its real address, where the
  // route below answers in place of the site, with a page that has a button but no video to steer.
  await changeSettings(context, { TAVRINO_FILM_SITES: 'real' })
  await context.route('https://player.bilibili.com/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<button>Play the film</button>' }),
  )
  const frames = followFrames(page)
  await openImported(page, backend, 'https://b23.tv/01', 'The Red Kite')
  await expect(button(page, 'Pause')).toBeVisible()
  await expect(button(page, 'Open in browser')).toBeVisible()
  await checkAccessibility(page)
  await page.frameLocator('iframe').getByRole('button', { name: 'Play the film' }).click()
  // This click waits for 'Play' to appear, so it also proves that the voice stopped when the
  // learner tapped into the frame.
  await button(page, 'Play').click()
  await expect(button(page, 'Pause')).toBeVisible()
  // The app can't pause this player, so it silences it by loading the frame a second time, which
  // adds the second entry.
  await expect.poll(() => frames.length).toBe(2) // it begins anew, at rest
})

test('an address without a film is refused at once', async ({ page, backend }) => {
  await openImport(page)
  await importFilm(page, 'https://example.com/x')
  await expect(page.getByRole('alert')).toHaveText('This is not a link to a video on YouTube or Bilibili.')
  await importFilm(page, 'https://youtu.be/tavrino-999')
  await expect(page.getByRole('alert')).toHaveText('There is no film at this address that can be played here.')
  // Two addresses were entered but one request was sent: the first was refused within the page,
  // and only the second, which looks like a film, reached the backend.
  expect(backend.received('POST /v1/learn/article/createByUrl')).toHaveLength(1)
})
