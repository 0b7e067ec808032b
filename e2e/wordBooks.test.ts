/*
 * Follows a learner through the word books: choosing and planning one, listing and finding its
 * words, learning them anew, and taking them over from another tab. Each test seeds the backend
 * before it opens a page, and the expected counts follow from those books and statuses. A word
 * without a status counts as unseen. Results are checked on the page, in the collected
 * `shownTexts`, and in what the backend stored or received.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, swipe, test } from './fixture'

/**
 * Method and path in one string, used both to disturb this request and to read what was received.
 */
const reset = 'POST /data/rest/v1/rpc/reset_current_glossary_book_progress'

/** The books or words of the tab in sight. */
const rows = (page: Page) => page.locator('[role="tabpanel"]:not([inert])').getByRole('listitem')

const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true })

test('a book of the catalogue is found, chosen and planned', async ({ page, backend, shownTexts }) => {
  const learner = await backend.seed({ books: { 'My Vocabulary': ['apple'], Travel: ['ticket', 'hotel'], Empty: [] } })
  await page.goto('/home/glossary')
  await page.getByRole('button', { name: 'Change' }).click()
  await expect(heading(page, 'Word Books')).toBeVisible()
  const books = rows(page)
  await expect(page.getByRole('tab', { name: 'My', selected: true })).toBeVisible()
  await expect(books).toContainText(['My Vocabulary', 'Travel']) // there is nothing to learn in an empty one
  // `toContainText` with a list tolerates further rows, so only the count shows that "Empty" is
  // left out.
  await expect(books).toHaveCount(2)
  await checkAccessibility(page)
  // What isn't among the own books is found in the catalogue.
  await page.getByRole('button', { name: 'Search' }).click()
  await page.getByRole('searchbox').fill('天气')
  await expect(books).toContainText(['天气英语'])
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(books).toHaveCount(2)

  await page.getByRole('tab', { name: '日常生活' }).click()
  await expect(books).toHaveCount(8)
  await page.getByRole('button', { name: '出门在外' }).click()
  await expect(books).toHaveCount(4)
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Search' }).click()
  await page.getByRole('searchbox').fill('考试')
  await expect(books).toContainText(['四级词汇']) // from another tab, since this one has none
  await page.getByRole('searchbox').fill('天气')
  await expect(books).toHaveCount(1)
  // A function, because the same click is made twice: offline, where it fails, and again with the
  // network back.
  const takeIt = () => books.getByRole('button', { name: '天气英语' }).click()
  await page.context().setOffline(true)
  await takeIt()
  await expect
    .poll(() => shownTexts)
    .toContain('Failed to switch glossary book: Cannot load glossary book, please retry')
  await page.context().setOffline(false)
  await takeIt()

  await expect(heading(page, 'Study Settings')).toBeVisible()
  // Doesn't wait: the text was shown on the way to the settings, so it must have been collected by
  // now.
  expect(shownTexts).toContain('Preparing Vocabulary...')
  await expect(page.getByText('0/45 words')).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('spinbutton', { name: 'Daily Words' }).press('ArrowDown')
  // The estimate is never touched itself; it has to follow the change of the daily words.
  await expect(page.getByRole('spinbutton', { name: 'Estimated Completion' })).toHaveAttribute('aria-valuenow', '4')
  await page.getByRole('button', { name: 'Typing Mode' }).click()
  await page.getByRole('button', { name: 'Setup Complete' }).click()
  // None of the 45 words has been learned yet, so all of them are unseen.
  await expect(page.getByText('Reviewing 0 Mastered 0 Unseen 45/45')).toBeVisible()
  await expect(heading(page, 'Word Books')).toBeHidden()
  // Polls, since the page may move on before the settings are stored. Further columns and settings
  // are ignored, but there must be exactly one row.
  await expect
    .poll(() => learner.rows('user_settings'))
    .toMatchObject([{ study_settings: { studyWordsPerGroup: 25, learningMode: 'LearningModeOption.typing' } }])
})

test('words are learned anew by their status, and once only when an answer gets lost', async ({
  page,
  backend,
  shownTexts,
}) => {
  await backend.seed({
    books: { 'My Vocabulary': ['apple', 'banana', 'cherry', 'grape', 'lemon'] },
    statuses: { apple: 'reviewing', banana: 'reviewing', cherry: 'done', grape: 'familiar' },
  })
  await page.goto('/study/settings')
  await page.getByRole('button', { name: 'Reset Current Book Progress' }).click()
  const choice = (name: string) => page.getByRole('checkbox', { name })
  // Apple and banana make two, cherry and grape one each. Lemon has no status and so nothing to
  // reset. Familiar words are left out unless the learner ticks them.
  await expect(choice('Reviewing 2 words')).toBeChecked()
  await expect(choice('Done 1 word')).toBeChecked()
  await expect(choice('Familiar 1 word')).not.toBeChecked()
  await checkAccessibility(page)

  const relearn = async (outcome: string) => {
    // Without `exact`, this would match "Confirm Relearn" as well.
    await page.getByRole('button', { name: 'Confirm', exact: true }).click()
    const dialog = page.getByRole('dialog', { name: 'Relearn selected words?' })
    await dialog.getByRole('button', { name: 'Confirm Relearn' }).click()
    // The dialog closes on failure and success alike; only the text that follows tells them apart.
    await expect(dialog).toBeHidden()
    await expect.poll(() => shownTexts).toContain(outcome)
  }
  // Until `repair` is called, the app gets no proper answer and can't know whether the reset took
  // effect.
  const repair = backend.behave(reset, { breakAfter: 0 })
  await relearn('Failed to relearn selected words')
  await expect(choice('Reviewing 2 words')).toBeChecked()
  repair()
  await relearn('Selected words are ready to relearn')
  // The three chosen words are unseen now, so just the row of the familiar one remains. As it
  // isn't ticked, there is nothing to confirm.
  await expect(page.getByRole('checkbox')).toHaveCount(1)
  await expect(choice('Familiar 1 word')).not.toBeChecked()
  await expect(page.getByRole('button', { name: 'Confirm', exact: true })).toBeDisabled()
  const operations = backend.received(reset).map(({ body }) => (body as { p_operation_id: string }).p_operation_id)
  // Makes sure that the request was repeated; with a single one, the next check would prove
  // nothing.
  expect(operations.length).toBeGreaterThan(1)
  // All attempts carry the same id, even the one after the learner confirmed again. By it a server
  // can recognise a repetition and do the work once.
  expect(new Set(operations).size).toBe(1)
})

test('the words of a book are listed by status, found, collected and learned anew', async ({ page, backend }) => {
  await backend.seed({
    books: { 'My Vocabulary': ['apple', 'banana', 'cherry', 'grape', 'lemon'] },
    statuses: { apple: 'reviewing', banana: 'reviewing', cherry: 'done', grape: 'familiar' },
  })
  await page.goto('/home/glossary')
  // Mastered counts done and familiar words together: cherry and grape make 2. Lemon is the one
  // unseen word of 5.
  await expect(page.getByText('Reviewing 2 Mastered 2 Unseen 1/5')).toBeVisible()
  await page.getByRole('button', { name: 'To Review' }).click()
  await expect(page.getByRole('tab', { name: 'Reviewing', selected: true })).toBeVisible()
  const words = rows(page)
  await expect(words).toContainText(['apple', 'banana'])
  await page.getByRole('button', { name: 'Show Definitions' }).click()
  await expect(words.first()).toContainText('苹果')
  await checkAccessibility(page)

  await page.getByRole('button', { name: 'Search' }).click()
  // Finds "cherry", so case doesn't matter and the match may lie inside the word. None of the
  // other four words contains these letters.
  await page.getByRole('searchbox').fill('ERR')
  await expect(page.getByRole('dialog').getByRole('listitem')).toContainText('Done')
  await checkAccessibility(page)
  await page.getByRole('dialog').getByRole('button', { name: 'cherry' }).click()
  // Choosing a result switches from "Reviewing" to the tab of the word's own status.
  await expect(page.getByRole('tab', { name: 'Done', selected: true })).toBeVisible()
  // The definitions were switched on in another tab, and the choice holds here too.
  await expect(words).toContainText('樱桃')

  // The star is the same on every open page.
  const star = words.getByRole('button', { name: 'Favorite' })
  await expect(star).toHaveAttribute('aria-pressed', 'true')
  await words.getByRole('button', { name: 'View Details' }).click()
  await expect(heading(page, 'cherry')).toBeVisible()
  // The list stays in the document below the details and has a star of its own; the last one
  // belongs to the page on top.
  await page.getByRole('button', { name: 'Favorite' }).last().click()
  await page.goBack()
  await expect(star).toHaveAttribute('aria-pressed', 'false')

  // Comes before the click on "Relearn", which the swipe brings within reach.
  await swipe(page, words)
  await words.getByRole('button', { name: 'Relearn' }).click()
  // Cherry was the only done word, so its tab is empty now.
  await expect(page.getByText('No Data')).toBeVisible()
  await page.getByRole('tab', { name: 'Unseen' }).click()
  // Cherry has joined lemon: losing its star didn't take it out of this book.
  await expect(words).toHaveText(['cherry', 'lemon'])
  await page.getByRole('button', { name: 'Typing' }).click()
  await expect(heading(page, 'Typing Practice')).toBeVisible()
})

test('a word that is looked for again comes into sight again', async ({ page, backend }) => {
  // Runs from "word 10" to "word 69". With two digits everywhere, "69" fits one word only, and
  // that is the last, far below the first screen.
  const words = Array.from({ length: 60 }, (_, at) => `word ${at + 10}`)
  await backend.seed({ books: { 'My Vocabulary': words } })
  await page.goto('/home/glossary')
  await page.getByRole('button', { name: 'To Learn' }).click()
  const last = rows(page).getByRole('button', { name: 'word 69' })
  const find = async () => {
    await page.getByRole('button', { name: 'Search' }).click()
    await page.getByRole('searchbox').fill('69')
    await page.getByRole('dialog').getByRole('button', { name: 'word 69' }).click()
    await expect(last).toBeInViewport()
  }
  await find()
  // The wheel scrolls what lies under the pointer, so it has to be over the list.
  await page.mouse.move(200, 400)
  // For a moment, the list goes back to the place that it was told to show: it measures the rows there.
  await expect(async () => {
    await page.mouse.wheel(0, -10_000)
    // The short limit lets `toPass` scroll again soon, instead of waiting out the long default on
    // a list that has moved back.
    await expect(last).not.toBeInViewport({ timeout: 500 })
  }).toPass()
  // The same word is asked for as before, so the list must scroll even though its target hasn't
  // changed.
  await find()
})

test('every page of the learner’s words says when another tab has them, and can take them over', async ({
  page,
  context,
  backend,
}) => {
  await backend.seed({ books: { 'My Vocabulary': ['apple'] } })
  await page.goto('/word-learning')
  const question = page.getByRole('heading', { name: 'apple' })
  await expect(question).toBeVisible()
  // A page of the same context shares its storage with the first, as a second tab of one browser
  // does.
  const second = await context.newPage()
  // The order matters at its end: the last address stays open, and the list of books is what is
  // expected there after the takeover.
  for (const address of ['/home/glossary', '/glossary/typing', '/study/learning-data', '/glossary/book-list']) {
    await second.goto(address)
    await expect(second.getByText('Tavrino is open in another tab')).toBeVisible()
  }
  await checkAccessibility(second)
  await second.getByRole('button', { name: 'Use it here' }).click()
  await expect(rows(second)).toContainText(['My Vocabulary'])
  // Only one tab has the words at a time: the first loses them without any action of its own.
  await expect(question).toBeHidden()
  // Taking them back works the same way, and the question returns without loading the page anew.
  await page.getByRole('button', { name: 'Use it here' }).click()
  await expect(question).toBeVisible()
})
