/*
 * Opens the app's shareable pictures and checks both what they show on screen and what leaves the
 * app. Where a picture is saved, savePicture catches the download and decodes its QR code, so a
 * test can compare the link with the backend's address. The backend is seeded before the page
 * loads wherever a test depends on its own data. The article tests share openOwnArticle, which
 * creates and opens an article, and choose, which picks an entry of the More menu. Brief messages
 * are looked for by polling shownTexts.
 */
import type { Page } from '@playwright/test'
import { ask, signIn } from '../backend/ask'
import { publishedLibraries } from '../backend/libraries/published'
import type { Backend } from '../backend/server'
import { checkAccessibility, expect, test } from './fixture'
import { savePicture } from './readPicture'

test('the study of a day becomes a picture whose code leads to the product', async ({ page, backend, shownTexts }) => {
  const study = [{ resourceType: 'word', resourceId: 'book', activityType: 'word_player', date: '2026-03-03' }]
  // 42 * 60_000 ms is 42 minutes, the '42' that the card must show below.
  await backend.seed({ study: study.map((session) => ({ ...session, sessionId: 'one', durationMs: 42 * 60_000 })) })
  // Ten past midnight: the day is the learner's own, whatever it is in Greenwich.
  await page.clock.install({ time: '2026-03-03T00:10:00+08:00' })
  // The clock has to be installed before this load, so that the app starts with it. In UTC that
  // instant is 16:10 on 2 March, so a day taken from UTC would miss the seeded study.
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'Today Study Time' }).click()
  await page.getByRole('button', { name: 'Share Achievement' }).click()
  const card = page.getByRole('main').filter({ hasText: 'Cumulative Check-ins (days)' }).last()
  // The one seeded day gives '01'. An exact match keeps it from being found inside a longer text,
  // and first() allows a text to occur twice.
  for (const text of ['42', '01', '2026', '03-03'])
    await expect(card.getByText(text, { exact: true }).first()).toBeVisible()
  await checkAccessibility(page)

  const picture = await savePicture(page, 'Save')
  // Only the named fields are compared, so the height may vary with the content.
  expect(picture).toMatchObject({ width: 2250, link: backend.url })
  expect(picture.name).toMatch(/^today_share_\d+\.png$/)
  await expect.poll(() => shownTexts).toContain('Picture has been successfully saved to the album.')
})

/** An article of the learner's own, opened. */
async function openOwnArticle(page: Page, backend: Backend, sentences: readonly string[]) {
  await backend.seed()
  const json = { text: sentences.join(' ') }
  // signIn is awaited while the arguments are built, so the token exists before the article is
  // posted.
  await ask(backend, 'POST', '/v3/learn/article/create', { json, token: await signIn(backend) })
  await page.goto('/articles')
  await page.getByRole('listitem').filter({ hasText: sentences[0] }).getByRole('button').first().click()
  // Seeing the last sentence means the article is open down to its end. The list must hold at
  // least one sentence, since both filters take their text from it.
  await expect(page.getByRole('listitem').filter({ hasText: sentences.at(-1) })).toBeVisible()
}

/**
 * Playwright refuses to click when a name matches several elements, so this needs a page on which
 * a single More button can be reached.
 */
async function choose(page: Page, entry: string) {
  await page.getByRole('button', { name: 'More' }).click()
  await page.getByRole('menuitem', { name: entry }).click()
}

/**
 * The order matters: a poster shows the first four unless sentences are selected, and the fifth is
 * the first one left out.
 */
const sail = [
  'We found a map.',
  'It was old.',
  'It showed an island.',
  'We took a boat.',
  'The sea was flat.',
  'Nobody spoke.',
]

test('the poster of an article follows the settings of its link, and ends with it', async ({
  page,
  backend,
  shownTexts,
}) => {
  await openOwnArticle(page, backend, sail)
  await choose(page, 'Share article')
  await page.getByRole('button', { name: 'Share article' }).click()
  const poster = page.getByRole('tabpanel', { name: 'Picture' })
  await expect(poster).toContainText('Scan the QR code to download the app.')
  // The sentences are joined without spaces because the poster's text content runs them together.
  await expect(poster).toContainText(sail.slice(0, 4).join(''))
  await expect(poster).not.toContainText('The sea was flat.')
  await checkAccessibility(page)
  const open = await savePicture(page, 'Save')
  expect(open).toMatchObject({ width: 1170, link: expect.stringContaining(`${backend.url}/share/`) })

  await choose(page, 'Share settings')
  await page.getByRole('switch', { name: 'Share Password' }).click()
  await page.getByRole('button', { name: 'Save Settings' }).click()
  await expect.poll(() => shownTexts).toContain('Article sharing has been updated.')
  // Waiting for the fourth sentence to go keeps the next save from catching the poster as it was
  // before the password.
  await expect(poster).not.toContainText('We took a boat.')
  const hidden = await savePicture(page, 'Save')
  expect(hidden.height).toBeLessThan(open.height) // it was drawn anew
  await expect.poll(() => shownTexts).toContain('Picture has been successfully saved to the album.')

  await choose(page, 'Delete sharing')
  await page.getByRole('button', { name: 'DELETE' }).click()
  await expect.poll(() => shownTexts).toContain('Article sharing has been deleted.')
  await expect(poster).toBeHidden()

  await choose(page, 'Share article')
  await page.getByRole('button', { name: 'Share article' }).click()
  const { link } = await savePicture(page, 'Save')
  // Sharing again after the deletion has to make a new address, not bring back the deleted one.
  expect(link).not.toBe(open.link)
})

test('up to five sentences make a poster, in the order of the article', async ({ page, backend, shownTexts }) => {
  // The browser's own share sheet can't be read by a test, so share is replaced before the page
  // loads. A call is kept as its text followed by the types of its files, such as "We found …
  // image/png".
  await page.addInitScript(() => {
    const shared: string[] = []
    const share = async ({ text, files }: ShareData) =>
      void shared.push([text, ...(files ?? []).map(({ type }) => type)].join(' '))
    Object.assign(navigator, { canShare: () => true, share })
    Object.assign(window, { shared })
  })
  await openOwnArticle(page, backend, [...sail, 'Then we saw it.'])
  await choose(page, 'Share article')
  await page.getByRole('button', { name: 'Select sentences' }).click()
  await expect(page.getByRole('button', { name: 'Select at least one sentence' })).toBeDisabled()
  // Numbers count from 1 and nth from 0, so sentence(7) takes nth(6).
  const sentence = (number: number) =>
    page
      .getByRole('main')
      .last()
      .getByRole('listitem')
      .nth(number - 1)
      .getByRole('button')
  // Tapped out of order on purpose, so that the poster can show it goes by the article and not by
  // the taps.
  for (const number of [7, 2, 4]) await sentence(number).click()
  await expect(page.getByText('3/5 selected')).toBeVisible()
  await checkAccessibility(page)
  // Sentences 1 and 3 fill the five places; 5 would be the sixth and is turned down with a
  // message.
  for (const number of [1, 3, 5]) await sentence(number).click()
  await expect.poll(() => shownTexts).toContain('You can select up to 5 sentences.')
  await page.getByRole('button', { name: 'Generate poster' }).click()

  const poster = page.getByRole('tabpanel', { name: 'Picture' })
  // Chosen were 7, 2, 4, 1 and 3, which in the article's order is the first four and then the
  // seventh.
  await expect(poster).toContainText([...sail.slice(0, 4), 'Then we saw it.'].join(''))
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Share', exact: true }).click()
  await page.getByRole('tab', { name: 'Link' }).click()
  await expect(page.getByRole('button', { name: 'Save' })).toBeHidden()
  await page.getByRole('button', { name: 'Share', exact: true }).click()
  // The list lives on the window, so a reload before this point would empty it.
  const shared = () => page.evaluate(() => (window as unknown as { shared: string[] }).shared)
  // The first share carries the picture. The second carries no file and ends with the link on a
  // line of its own.
  await expect
    .poll(shared)
    .toEqual([
      expect.stringMatching(/^We found .* image\/png$/),
      expect.stringMatching(/^We found .*\nhttp:\S+\/share\/\w+$/),
    ])
})

test('who scans the card of an invitation counts as invited', async ({ page, browser, backend, shownTexts }) => {
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'Invite Friends' }).click()
  const code = page.getByRole('button', { name: 'Referral Code' }).locator('bdi')
  // Waits until the code has loaded, since the link of the picture is compared with it below.
  await expect(code).toHaveText(/^[A-Z0-9]{6}$/)
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Invite Friends' }).last().click()
  await checkAccessibility(page)
  const picture = await savePicture(page, 'Save')
  expect(picture.link).toBe(`${backend.url}/?ref=${await code.textContent()}`)
  // 390 * 0.85 * 3 is 994.5, which rounds to 995.
  expect(picture.width).toBe(Math.round(390 * 0.85 * 3))
  await expect.poll(() => shownTexts).toContain('Picture has been successfully saved to the album.')

  // This browser has no share sheet.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  // Share falls back to a download here, which is why savePicture works with this button too.
  expect((await savePicture(page, 'Share')).link).toBe(picture.link)
  await expect.poll(() => shownTexts).toContain('Picture saved and link copied.')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(picture.link)

  // A new context shares no storage with the learner's, so the visit comes from somebody else.
  const guest = await browser.newContext()
  await (await guest.newPage()).goto(picture.link)
  // The guest stays open until the backend has the attribution; closing earlier could cut the
  // request off.
  await expect.poll(() => backend.received('POST /v1/marketing/attributions')).toHaveLength(1)
  await guest.close()
  await page.reload()
  // The label and its number are neighbouring elements, so their text reads as "Referrals1".
  await expect(page.locator('dl > div').filter({ hasText: /^Referrals/ })).toHaveText('Referrals1')
})

test("somebody else's library makes a poster, but how it is shared is not the learner's business", async ({
  page,
  backend,
}) => {
  const [library] = publishedLibraries.values()
  await page.goto(`/album?id=${library?.id}`)
  await choose(page, 'Share learning library')
  await expect(page.getByRole('tabpanel', { name: 'Picture' })).toContainText(library?.description ?? '')
  await checkAccessibility(page)
  // The settings of a link are reached through this button, as in the article test, so without it
  // they can't be changed.
  await expect(page.getByRole('button', { name: 'More' })).toBeHidden()
  expect((await savePicture(page, 'Save')).link).toBe(`${backend.url}/album/share/${library?.id}`)
})
