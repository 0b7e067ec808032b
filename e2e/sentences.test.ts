/*
 * Drives the sentence library in a real browser: sentences are typed by hand, collected from a
 * learning card, tied to an article, or collected without a network. Data gets in through the page
 * itself, through seeded rows, or through the API with the token of a signed-in learner. Steps act
 * on the page and then wait for a visible result or for a message in shownTexts, so that the next
 * step meets a settled state. Rows are looked up by their sentence, so a lookup no longer matches
 * once that sentence has been changed.
 */
import { randomUUID } from 'node:crypto'
import type { Page } from '@playwright/test'
import { ask, signIn } from '../backend/ask'
import { checkAccessibility, expect, swipe, test } from './fixture'

const row = (page: Page, sentence: string) => page.getByRole('listitem').filter({ hasText: sentence })
const folderSheet = (page: Page) => page.getByRole('dialog', { name: 'Folders' })

test('typed sentences go into a folder, move to another one and are changed there', async ({ page, shownTexts }) => {
  await page.goto('/home')
  await page.getByRole('button', { name: 'Sentences', exact: true }).click()
  const title = (name: string) => page.getByRole('heading', { level: 1 }).getByRole('button', { name })
  await expect(title('My Sentences')).toBeVisible()
  await expect(page.getByText('No sentences yet')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Go to Recent Article' })).toBeVisible()
  await checkAccessibility(page)

  await page.getByRole('button', { name: 'Add Sentence' }).click()
  // The line break parts the two sentences and counts as a character itself: 23 + 1 + 23 = 47,
  // which leaves 953 of 1000.
  await page
    .getByRole('textbox', { name: /^English · Enter sentence/ })
    .fill('Practice makes perfect.\nOwls never paint boats.')
  await expect(page.getByText('953 characters remaining')).toBeVisible()
  await expect(page.getByText('2 sentences will be added')).toBeVisible()
  await page.getByRole('button', { name: 'AI Translate' }).click()
  // One of the two gets a translation. The other causes the message that is awaited next, and both
  // are saved all the same.
  await expect(page.getByRole('textbox', { name: 'Enter translation: Practice makes perfect.' })).toHaveValue(
    '熟能生巧',
  )
  await expect.poll(() => shownTexts).toContain('No translation was found. You can write one yourself.')
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(() => shownTexts).toContain('Added 2 sentences')
  // The sentence typed last stands on top.
  await expect(page.getByRole('listitem').first()).toContainText('Owls never paint boats.')
  await checkAccessibility(page)

  await title('My Sentences').click()
  await checkAccessibility(page)
  await folderSheet(page).getByRole('button', { name: 'Create Folder' }).click()
  await page.getByRole('textbox', { name: 'Enter folder name' }).fill('Travel')
  await page.getByRole('button', { name: 'Create', exact: true }).click()
  await expect.poll(() => shownTexts).toContain('Folder created')
  await expect(page.getByRole('dialog')).toBeHidden()
  // The row is swiped before its Move button is pressed, and again before Edit in the other
  // folder.
  await swipe(page, row(page, 'Owls never'))
  await row(page, 'Owls never').getByRole('button', { name: 'Move' }).click()
  await page.getByRole('dialog', { name: 'Move to Folder' }).getByRole('button', { name: 'Travel' }).click()
  await expect.poll(() => shownTexts).toContain('Moved to Travel')
  // The page still shows the folder that the sentence was moved out of, so one of the two rows is
  // left.
  await expect(page.getByRole('listitem')).toHaveCount(1)

  await title('My Sentences').click()
  // The number in the name counts the sentences of the folder, so finding this button also shows
  // that the move arrived there.
  await folderSheet(page).getByRole('button', { name: 'Travel (1)', exact: true }).click()
  await expect(title('Travel')).toBeVisible()
  await swipe(page, row(page, 'Owls never'))
  await row(page, 'Owls never').getByRole('button', { name: 'Edit' }).click()
  await checkAccessibility(page)
  await page.getByRole('textbox', { name: 'Enter sentence' }).fill('Better safe than sorry.')
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(row(page, 'Better safe than sorry.')).toBeVisible()
})

test('an example that is collected on a learning card leads back to its word', async ({
  page,
  backend,
  shownTexts,
}) => {
  await backend.seed({ books: { 'My Vocabulary': ['apple'] } })
  // Init scripts run before the page's own scripts, so the app finds this mode as soon as it reads
  // its storage.
  await page.addInitScript(() => localStorage.setItem('learning_mode', 'LearningModeOption.normal'))
  await page.goto('/word-learning')
  await page.getByRole('button', { name: 'Not Know' }).click()
  const examples = page.getByRole('region', { name: 'Examples' })
  await expect(examples.getByText('Tap to play, double tap to collect')).toBeVisible()
  await examples.locator('[data-index]').first().dblclick()
  await expect(examples.getByRole('button', { name: 'Favorite', pressed: true })).toBeVisible()
  await expect.poll(() => shownTexts).toContain('Added to Sentence Library')

  // A full load drops what the card held in memory, so the example must have been kept elsewhere
  // to appear here.
  await page.goto('/sentence-library')
  await page.getByRole('button', { name: 'Go to Source' }).click()
  await expect(page.getByRole('dialog', { name: 'apple' })).toBeVisible()
})

test('a sentence leads back to its article, as long as there is one', async ({ page, backend, shownTexts }) => {
  const learner = await backend.seed()
  const token = await signIn(backend)
  const text = `The old clock stopped. ${'Nobody saw it. '.repeat(8)}`
  const { result } = await ask(backend, 'POST', '/v3/learn/article/create', { json: { text }, token })
  const { id: articleId } = result as { id: string }
  // One id joins the rows: it is the key of the folder, and both sentences name it in
  // user_sentence_book_id.
  const id = randomUUID()
  const kept = { user_sentence_book_id: id, source_type: 'article' }
  await learner.add({
    rows: {
      user_sentence_books: [{ id, name: 'My Sentences', is_default: true }],
      user_sentence_book_sentences: [
        { ...kept, sentence: 'The old clock stopped.', source_id: articleId },
        { ...kept, sentence: 'Who wrote this?', source_id: 'gone' },
      ],
    },
  })
  await page.goto('/sentence-library')
  // The lost article comes first because its message leaves the learner on this page. The other
  // button leads away from it.
  await row(page, 'Who wrote this?').getByRole('button', { name: 'Go to Source' }).click()
  await expect.poll(() => shownTexts).toContain('Article has been deleted or is unavailable')
  await row(page, 'The old clock').getByRole('button', { name: 'Go to Source' }).click()
  await expect(page).toHaveURL(new RegExp(`/article\\?id=${articleId}`))
  // The article repeats this sentence eight times, and an assertion on a single element fails if
  // several match.
  await expect(page.getByText('Nobody saw it.').first()).toBeVisible()
})

test.describe('without a network', () => {
  // The reload without a network further down needs a service worker to answer it.
  test.use({ serviceWorkers: 'allow' })

  test('an example is collected at once, and other phones get it later', async ({
    page,
    context,
    secondPage,
    backend,
  }) => {
    await page.goto('/sentence-library')
    await expect(page.getByText('No sentences yet')).toBeVisible()
    // Going offline before the worker is active would leave the reload without an answer. The
    // empty callback keeps the registration object from being handed out of the page.
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
    await page.goto('/word?word=apple')
    const example = page.getByRole('listitem').filter({ hasText: 'keeps the doctor away' })
    // Names match by substring unless exact is set, and "Collect" would then also find
    // "Collected".
    const button = (name: string) => example.getByRole('button', { name, exact: true })
    await expect(button('Collect')).toBeVisible()
    await context.setOffline(true)
    await button('Collect').click()
    await expect(button('Collected')).toBeVisible()
    // The reload shows that the collected state is kept on the device and not just in the memory
    // of the page.
    await page.reload()
    await expect(button('Collected')).toBeVisible()

    await context.setOffline(false)
    // The other phone may look only after the upload has reached the server. More than one request
    // is accepted here.
    await expect
      .poll(() => backend.received('POST /data/rest/v1/user_sentence_book_sentences').length)
      .toBeGreaterThan(0)
    await secondPage.goto(`${backend.url}/sentence-library`)
    await expect(secondPage.getByRole('listitem')).toHaveText(/An apple a day keeps the doctor away/)
  })
})
