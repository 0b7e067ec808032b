/*
 * Checks what can be done with an article besides hearing it: keeping words and sentences,
 * renaming, grouping, correcting, rebuilding, exporting, practising and filming. A published
 * article is opened by its address, while `openOwn` creates one of the learner's own at the
 * backend and waits until it is ready. `choose` takes an action from the More menu. The outcome is
 * read from the page, from `shownTexts`, from the saved file or from the requests the backend
 * received.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { extractText } from 'unpdf'
import { published } from '../backend/articles/published'
import { ask, signIn } from '../backend/ask'
import type { Backend } from '../backend/server'
import { Finger, middleOf } from './finger'
import { checkAccessibility, expect, holdBack, openAsDeveloper, test } from './fixture'

const kite = [...published.values()].find(({ title }) => title === 'The Red Kite')
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const sentence = (page: Page, number: number) => page.locator('[data-sentence]').nth(number - 1)

async function choose(page: Page, action: string) {
  await button(page, 'More').click()
  await page.getByRole('menuitem', { name: action }).click()
}

/** An article of the learner whom all browsers of this test share. */
async function openOwn(page: Page, backend: Backend, text: string) {
  await backend.seed()
  const token = await signIn(backend)
  await ask(backend, 'POST', '/v3/learn/article/create', { json: { text }, token })
  await page.goto('/articles')
  // The card is found by the text up to its first full stop, such as "The old clock stopped", so
  // this part has to be unlike that of other cards.
  const card = page.getByRole('listitem').filter({ hasText: text.split('.')[0] })
  // Waits until the article is no longer being made; before that, opening it would not surely show
  // its sentences.
  await expect(card).not.toContainText('PROCESSING')
  await card.getByRole('button').first().click()
  await expect(sentence(page, 1)).toBeVisible()
}

test('what is kept of an article is listed with it, and can be let go there', async ({ page, backend, shownTexts }) => {
  // "zebra" is in the learner's book but not expected with this article, which shows that the list
  // is narrowed to the article's own words.
  await backend.seed({ books: { 'My Vocabulary': ['hill', 'kite', 'zebra'] } })
  await page.goto(`/article?id=${kite?.id}&isAtRest=true`) // a voice would move the text under the finger
  const finger = await Finger.on(page)
  for (const number of [2, 1]) {
    await finger.tapTwice(sentence(page, number).locator('[data-part]').first())
    await expect(sentence(page, number).getByRole('button', { name: 'Favorite', pressed: true })).toBeVisible()
  }
  await expect.poll(() => shownTexts).toContain('Added to Sentence Library')

  await button(page, 'Article Knowledge').click()
  await expect(page.getByRole('heading', { name: 'Article Knowledge' })).toBeVisible()
  await expect(page.getByRole('tabpanel', { name: 'Vocabulary' })).toContainText('kite')
  // This comes after "kite" has been seen. On a list still loading, a count of zero would prove
  // nothing.
  await expect(page.getByText('zebra')).toHaveCount(0)
  await checkAccessibility(page)
  await page.getByRole('tab', { name: 'Sentences' }).click()
  const list = page.getByRole('tabpanel', { name: 'Sentences' })
  await expect(list.getByRole('listitem')).toHaveCount(2)
  await checkAccessibility(page)

  await button(page, 'Edit').click()
  await button(page, 'Select All').click()
  await button(page, 'Unfavorite').click()
  await expect(list).toContainText('No sentences yet')
})

test('a word that only the server knows is marked once it is collected, also in its plural', async ({
  page,
  backend,
}) => {
  await openOwn(page, backend, 'Two gulls sat near the candles.')
  await button(page, 'Pause').click()
  const finger = await Finger.on(page)
  // The finger is lifted once the star is there, so the press is surely long enough, and the star
  // is tapped after that as a separate touch.
  await finger.down(await middleOf(sentence(page, 1).getByText('gulls')))
  const star = page.getByRole('dialog').getByRole('button', { name: 'Favorite' })
  await expect(star).toBeVisible()
  await finger.up()
  await star.click()
  await page.goBack()
  // A plain string here allows a single match, so no other word may be marked.
  await expect(page.locator('[data-collected]')).toHaveText('gulls')
  await button(page, 'Article Knowledge').click()
  await expect(page.getByRole('tabpanel', { name: 'Vocabulary' })).toContainText('gull')
})

test('a learner renames an own article, groups it, and corrects its text', async ({ page, backend, shownTexts }) => {
  await openOwn(page, backend, 'The old clock stopped. Nobody saw it.')
  await choose(page, 'Edit title')
  await page.getByRole('textbox').fill('Late again')
  await button(page, 'Confirm').click()
  await expect(page.getByRole('heading', { name: 'Late again' })).toBeVisible()

  await choose(page, 'Add to group')
  await expect.poll(() => shownTexts).toContain('Added to group')

  await choose(page, 'Edit subtitle')
  await page.getByRole('textbox').fill('The old clock stopped. Everybody saw it.')
  await button(page, 'Save').click()
  // Saving the text leads away from the article to the list, so this has to be the last of the
  // three changes.
  await expect(page.getByRole('heading', { name: 'All articles' })).toBeVisible()
})

test('a developer has an article made anew with which nothing is wrong', async ({ page, backend }) => {
  await openAsDeveloper(page, '/articles')
  await openOwn(page, backend, 'The old clock stopped. Nobody saw it.')
  await choose(page, 'Rebuild article')
  await button(page, 'Confirm').click()
  await expect(page.getByRole('heading', { name: 'All articles' })).toBeVisible()
  // The list must have exactly one request, while its body may hold more than `force`. The value
  // is compared as text, not as a boolean.
  expect(backend.received('POST /v3/learn/article/retry')).toMatchObject([{ body: { force: 'true' } }])
})

test('an article is saved as a PDF with both languages, which can be searched, once its text is there', async ({
  page,
  shownTexts,
}) => {
  // Without its text the article has nothing to export. Holding the text back makes the refusal
  // certain, and letting it come shows that the same action then works.
  const letTextCome = await holdBack(page, '**/assets-host/articles/**.json')
  await page.goto(`/article?id=${kite?.id}`)
  await choose(page, 'Export PDF')
  await expect.poll(() => shownTexts).toContain('No sentence available')
  letTextCome()
  await expect(sentence(page, 1)).toBeVisible()
  // The waiting starts before the tap, as a download that begins at once could otherwise be
  // missed.
  const saved = page.waitForEvent('download')
  await choose(page, 'Export PDF')
  const file = await saved
  expect(file.suggestedFilename()).toBe('The Red Kite.pdf')
  // With `mergePages` the text comes as one string instead of one for each page, so it doesn't
  // matter on which page a sentence stands.
  const { text, totalPages } = await extractText(new Uint8Array(await readFile(await file.path())), {
    mergePages: true,
  })
  expect(text).toContain('Mia has a red kite.')
  expect(text).toContain('米娅有一只红风筝。')
  expect(text).toContain(`Page 1 / ${totalPages}`)
})

test('intensive listening begins at the sentence of the article, which stands at the last one afterwards', async ({
  page,
  backend,
}) => {
  await page.goto(`/article?id=${kite?.id}&isAtRest=true`)
  const finger = await Finger.on(page)
  await finger.tap(sentence(page, 3))
  await button(page, 'Pause').click()
  const heard = page.locator('[data-sentence][aria-current="true"]')
  // The attribute counts from 0: a value of 2 is sentence 3. The number is read after the pause,
  // when it can't change any more, and all later steps reckon from it.
  const number = Number(await heard.getAttribute('data-sentence')) + 1 // on a busy machine the voice got further
  expect(number).toBeGreaterThan(2)
  await button(page, 'Intensive').click()
  await expect(page.getByText(`${number} / 12`)).toBeVisible()
  await button(page, 'Next').click()
  await expect(page.getByText(`${number + 1} / 12`)).toBeVisible()
  await button(page, 'Play').click()
  await expect(button(page, 'Pause')).toBeVisible()
  await page.goBack()
  // The article takes over the place from the practice: if that began at 3 and went on to 4,
  // sentence 4 is the current one now, and the voice stays paused.
  await expect(sentence(page, number + 1)).toHaveAttribute('aria-current', 'true')
  await expect(button(page, 'Play')).toBeVisible()
  // No speech was asked of the backend during the practice.
  expect(backend.received('POST /v2/tts/create')).toEqual([])
})

test('for films of the app, an article is shown without its bars and heard from its beginning', async ({ page }) => {
  await openAsDeveloper(page, `/article?id=${kite?.id}&isAtRest=true`)
  const finger = await Finger.on(page)
  await finger.tap(sentence(page, 3))
  // The voice has to leave the first sentence before recording starts, or its being current
  // afterwards would not show a return to the beginning.
  await expect(sentence(page, 1)).not.toHaveAttribute('aria-current', 'true')
  await button(page, 'More').click()
  await checkAccessibility(page)
  await page.getByRole('menuitem', { name: 'Recording Settings' }).click()
  await page.getByRole('switch', { name: 'Enable Recording UI Mode' }).click()
  await page.getByRole('switch', { name: 'Hide App Bar' }).click()
  await page.getByRole('switch', { name: 'Show Date Overlay' }).click()
  await checkAccessibility(page)
  await button(page, 'Start Recording').click()
  await expect(sentence(page, 1)).toHaveAttribute('aria-current', 'true')
  await expect(button(page, 'More')).toHaveCount(0)
  await expect(button(page, 'Recording Settings')).toHaveCount(0)
  await expect(button(page, 'Pause')).toBeVisible()
})
