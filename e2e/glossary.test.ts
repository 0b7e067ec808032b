/*
 * Checks the learner's collected words: importing them, keeping them in collections, moving and
 * deleting them, learning from them, and adding one without a network. Most tests seed the backend
 * with books first, then open the page and compare the counts it shows with what was seeded.
 * `backend.behave` makes requests fail until its result is called, and `holdBack` keeps answers
 * waiting, so that the state in between can be seen before things go on. Some checks pass at once
 * when something is absent, so they follow a check that the page has got far enough.
 */
import type { Page } from '@playwright/test'
import { forbidden } from '../backend/TestControl'
import { checkAccessibility, expect, holdBack, test, turnApp } from './fixture'

/**
 * The name may be followed by more, such as an explanation, but must end at a word boundary: 'map'
 * finds "map" and not "maple". It goes into the pattern unescaped, so special characters would act
 * as such.
 */
const word = (page: Page, name: string) =>
  page.getByRole('listitem').getByRole('button', { name: new RegExp(`^${name}\\b`) })
/**
 * The number belongs to the name, as in 'Today (3)', so finding the button also checks how many
 * words the day has.
 */
const day = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a typed list becomes the first words of a new learner', { tag: '@oldest' }, async ({
  page,
  backend,
  shownTexts,
}) => {
  await backend.seed()
  await page.goto('/home/glossary')
  await expect(page.getByRole('heading', { name: 'No Words Yet' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Start', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Choose a word book' }).click()
  await expect(page.getByRole('heading', { name: 'Word Books' })).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'Import Words' }).click()
  // Gives word100 to word249, seven letters each. With line breaks, 125 of them take 125 × 7 + 124
  // = 999 characters and 126 would take 1007, so the limit of 1000 cuts the list after a whole
  // word.
  const longList = Array.from({ length: 150 }, (_, index) => `word${100 + index}`)
  await page.getByRole('textbox').fill(longList.join('\n'))
  await expect.poll(() => shownTexts).toContain('Only 125 words fit at once. Import the others afterwards.')
  await expect(page.getByText('125 words will be imported')).toBeVisible()
  // Four lines, but 'Apple' and 'apple' count as one word, and the comma does not split 'Hello,
  // world!', which leaves three. The text has 32 characters with its line breaks, so 968 of 1000
  // remain.
  await page.getByRole('textbox').fill('Apple\napple\nHello, world!\nbanana')
  await expect(page.getByText('968 characters remaining')).toBeVisible()
  await expect(page.getByText('3 words will be imported')).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(() => shownTexts).toContain('3 words added')
  await expect(day(page, 'Today (3)')).toHaveAttribute('aria-expanded', 'true')
  await expect(word(page, 'Hello, world')).toBeVisible()
  await expect(page.getByRole('region', { name: 'My Vocabulary' })).toContainText('Unseen 3/3')
  await checkAccessibility(page)
  await turnApp(page, 'hidden')
  // Moves the date on by a day without firing timers, so the app has to notice the new day when it
  // becomes visible again.
  await page.clock.setSystemTime(Date.now() + 24 * 60 * 60 * 1000)
  await turnApp(page, 'visible')
  await expect(day(page, 'Yesterday (3)')).toBeVisible()
})

test('collections are created, used, renamed and deleted', async ({ page, backend, shownTexts }) => {
  await backend.seed({ books: { 'My Vocabulary': ['map'] } })
  await page.goto('/home/glossary')
  // Looks in the main part of the page, because the sheet lists collections by name as well.
  const header = (name: string) => page.getByRole('main').getByRole('button', { name, exact: true })
  const sheet = page.getByRole('dialog', { name: 'Vocabulary Books' })
  await header('My Vocabulary').click()
  await expect(sheet.getByRole('button', { name: 'My Vocabulary (1)' })).toBeVisible()
  await checkAccessibility(page)
  await sheet.getByRole('button', { name: 'New Vocabulary Book' }).click()
  await page.getByRole('textbox', { name: 'Enter vocabulary book name' }).fill('Travel')
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Create' }).click()
  await expect.poll(() => shownTexts).toContain('Folder created')

  await header('My Vocabulary').click()
  // Without `exact`, this would match 'More: Travel' too.
  await sheet.getByRole('button', { name: 'Travel', exact: true }).click()
  await expect(sheet).toBeHidden()
  await header('Travel').click()
  await sheet.getByRole('button', { name: 'More: Travel' }).click()
  await page.getByRole('button', { name: 'Edit' }).click()
  await page.getByRole('textbox', { name: 'Enter new name' }).fill('Journeys')
  await page.getByRole('textbox', { name: 'Enter description (optional)' }).fill('For the summer')
  await page.getByRole('button', { name: 'Confirm' }).click()
  // The name of the button joins the new name and the description, so one check covers both
  // fields.
  await expect(sheet.getByRole('button', { name: 'Journeys For the summer' })).toBeVisible()

  await sheet.getByRole('button', { name: 'More: Journeys' }).click()
  await page.getByRole('button', { name: 'Delete' }).click()
  await expect(
    page.getByText('Are you sure you want to delete「Journeys」? This action cannot be undone.'),
  ).toBeVisible()
  // The sheet is a dialog as well and stays open behind this one, so the dialog is picked by its
  // name.
  await page.getByRole('dialog', { name: 'Delete Vocabulary Book' }).getByRole('button', { name: 'Delete' }).click()
  await expect(sheet.getByRole('button', { name: 'More: Journeys' })).toBeHidden()
  await sheet.getByRole('button', { name: 'More: My Vocabulary' }).click()
  await page.getByRole('button', { name: 'Edit' }).click()
  await page.getByRole('textbox', { name: 'Enter new name' }).fill('Finds')
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect(sheet.getByRole('button', { name: 'More: Finds' })).toBeVisible()
  await page.goBack()
  // 'Journeys' was the chosen collection when it was deleted, so this also shows that the page
  // went over to the one that is left.
  await expect(header('Finds')).toBeVisible()
  await expect(word(page, 'map')).toBeVisible()
  await expect(page.getByRole('region', { name: 'Finds' })).toBeVisible() // it is the one that is learned, too
})

test('a collection is chosen at once, however long its words take', async ({ page, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['map'], Travel: ['hotel'] } })
  await page.goto('/home/glossary')
  await expect(word(page, 'map')).toBeVisible()
  // Set once 'map' is there, since the first loading of the words would be held back too.
  const arrive = await holdBack(page, '**/user_glossary_book_words?*')
  await page.getByRole('main').getByRole('button', { name: 'My Vocabulary', exact: true }).click()
  // How many words it has may be known already.
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Travel/ })
    .click()
  await expect(page.getByRole('dialog')).toBeHidden()
  // The old words must go although the new ones are still held back; otherwise they would seem to
  // belong to 'Travel'.
  await expect(word(page, 'map')).toBeHidden()
  arrive()
  await expect(word(page, 'hotel')).toBeVisible()
})

test('chosen words move to another collection, and stay when they cannot be deleted', async ({
  page,
  backend,
  shownTexts,
}) => {
  await backend.seed({ books: { 'My Vocabulary': ['map', 'ticket', 'bread'], Travel: ['hotel'] } })
  await page.goto('/home/glossary')
  // A press of one second starts the choosing; after that, a short tap is enough to add a word.
  await word(page, 'map').click({ delay: 1000 })
  await word(page, 'ticket').click()
  await expect(page.getByText('Selected 2')).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Move to Vocabulary Book' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Travel' }).click()
  // Of three words two have moved, which leaves 'bread'.
  await expect(day(page, 'Today (1)')).toBeVisible()

  const edit = async () => {
    await page.getByRole('main').getByRole('button', { name: 'More' }).click()
    await page.getByRole('menuitem', { name: 'Edit' }).click()
    // Waits until the menu is gone, so that a following step back ends the choosing and does not
    // meet an open menu.
    await expect(page.getByRole('menuitem', { name: 'Edit' })).toBeHidden()
  }
  await edit()
  await expect(page.getByText('Selected 0')).toBeVisible()
  await page.goBack() // ends the choosing, and leaves the page open
  await expect(page.getByText('Selected 0')).toBeHidden()
  await edit()
  await page.getByRole('button', { name: 'Select All' }).click()
  // No method is named, unlike where only reading shall fail, so the rule covers the deleting. It
  // starts after the words have loaded.
  const repair = backend.behave('/data/rest/v1/user_glossary_book_words', forbidden)
  const remove = async () => {
    await page.getByRole('toolbar').getByRole('button', { name: 'Delete' }).click()
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
    await expect(page.getByRole('dialog')).toBeHidden()
  }
  await remove()
  await expect.poll(() => shownTexts).toContain('Failed to delete 1 word')
  // The word is still chosen after the failure, which is why the second `remove` below needs no
  // new selection.
  await expect(word(page, 'bread')).toHaveAttribute('aria-pressed', 'true')
  repair()
  await remove()
  await expect(page.getByRole('heading', { name: 'No Words Yet' })).toBeVisible()
})

test('a book that was chosen elsewhere is planned once, and not in the middle of an exercise', async ({
  page,
  backend,
}) => {
  const learner = await backend.seed({
    books: { 'My Vocabulary': ['map'], Travel: ['ticket', 'hotel'] },
    statuses: { ticket: 'done' },
  })
  const travel = (await learner.rows('user_glossary_books')).find(({ name }) => name === 'Travel')
  // Runs before the app at each load, so the choice is in place from the first page on and also
  // after the reload below. The key contains the learner's id, which is known only after seeding.
  await page.addInitScript(([key, id]) => localStorage.setItem(key, id), [
    `current_user_glossary_book_id_${learner.userId}`,
    String(travel?.id),
  ] as const)
  await page.addInitScript(() => localStorage.setItem('learning_mode', 'LearningModeOption.normal'))
  const openWords = () => page.getByRole('button', { name: 'Words', exact: true }).click()
  await page.goto('/word-learning')
  await expect(page.getByRole('button', { name: 'Not Know' })).toBeVisible()
  await page.goBack()
  // Keeps the words waiting until the exercise has been started, so that their answer arrives in
  // the middle of it.
  const arrive = await holdBack(page, '**/user_glossary_book_words?*')
  await openWords()
  await page.getByRole('button', { name: 'Start', exact: true }).click()
  // Begins to listen before the answer is let go, and is awaited afterwards; the other way round,
  // a quick answer could be missed.
  const answered = page.waitForResponse('**/user_glossary_book_words?*')
  arrive()
  await answered
  // The words have arrived by now, and the exercise must still be open: the settings may come up
  // only after the learner has left it.
  await page.getByRole('button', { name: 'Not Know' }).click()
  await page.getByRole('button', { name: 'Next Word' }).click()
  await page.goBack()
  const card = page.getByRole('region', { name: 'Travel' })
  await expect(card).toBeVisible()
  await page.goBack()
  await openWords()
  const guide = page.getByRole('heading', { name: 'Study Settings' })
  await expect(guide).toBeVisible()
  await page.goBack()
  // Of the two words in 'Travel', 'ticket' was seeded as done and counts as mastered, so 'hotel'
  // is the one unseen.
  await expect(card).toContainText('Reviewing 0   Mastered 1   Unseen 1/2')

  await page.reload()
  await expect(card).toContainText('Unseen 1/2')
  await card.getByRole('button', { name: 'To Learn' }).click()
  await expect(page.getByRole('tab', { name: 'To Learn', selected: true })).toBeVisible()
  await page.goBack()
  // Stands at the end on purpose: right after the reload it would pass before the settings had a
  // chance to open a second time.
  await expect(guide).toBeHidden()
})

test('a book that cannot be read is not called an empty one', async ({ page, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['map'] } })
  const repair = backend.behave('GET /data/rest/v1/user_glossary_book_words', { status: 503 })
  await page.goto('/home/glossary')
  const retry = page.getByRole('button', { name: 'Retry' })
  await expect(retry).toBeVisible()
  // This count would claim that the book has no words. It is checked once 'Retry' shows, when the
  // page already knows of the failure.
  await expect(page.getByText('Unseen 0/0')).toBeHidden()
  await checkAccessibility(page)
  repair()
  await retry.click()
  await expect(page.getByRole('region', { name: 'My Vocabulary' })).toContainText('Unseen 1/1')
  await expect(word(page, 'map')).toBeVisible()
})

test('after a finished day there are more words, and a failure is not called the end of them', async ({
  page,
  backend,
  shownTexts,
}) => {
  const learner = await backend.seed({ books: { 'My Vocabulary': ['map', 'ticket'] } })
  const [book] = await learner.rows('user_glossary_books')
  // A session that ended just now makes today count as finished, although both words are still
  // unseen.
  const session = { user_glossary_book_id: book?.id, status: 'DONE', end_time: new Date() }
  await learner.add({ rows: { user_word_learning_completion_log: [session] } })
  await page.goto('/home/glossary')
  const card = page.getByRole('region', { name: 'My Vocabulary' })
  await expect(card).toContainText('Unseen 2/2')
  await expect(card).toContainText("Today's learning completed")
  const wantMore = async () => {
    await page.getByRole('button', { name: 'Start' }).click()
    await expect(page.getByRole('dialog', { name: /Want to learn more/ })).toBeVisible()
    await page.getByRole('button', { name: 'Learn More' }).click()
  }
  // Only the start of a new session fails; the book and its counts can still be read.
  const repair = backend.behave('/data/rest/v1/rpc/start_new_learning_session', { status: 503 })
  await wantMore()
  await expect.poll(() => shownTexts).toContain('Operation failed, please try again')
  repair()
  // The dialog has to be gone before the second try, which begins with the button on the page
  // beneath it.
  await expect(page.getByRole('dialog')).toBeHidden()
  await wantMore()
  // The new session holds both words of the book, and none is answered yet.
  await expect(page.getByRole('heading', { name: '0/2' })).toBeVisible()
})

test.describe('without a network', () => {
  // The page is reloaded without a network below, and it is the service worker that can answer
  // then.
  test.use({ serviceWorkers: 'allow' })

  test('a word gets its star at once, and other phones get the word later', async ({
    page,
    context,
    secondPage,
    backend,
  }) => {
    // `secondPage` has seeded the backend before this line runs, so the learner exists although
    // the test does not call `seed` itself.
    await page.goto('/home/glossary')
    await expect(page.getByRole('heading', { name: 'No Words Yet' })).toBeVisible()
    // Waits for an active service worker before the network goes. The empty `then` drops the
    // registration, which can't be handed from the page to the test.
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
    await page.goto('/word?word=apple')
    const star = page.getByRole('button', { name: 'Favorite', exact: true }).first()
    await expect(star).toHaveAttribute('aria-pressed', 'false')
    // Cuts off this phone alone, since `secondPage` lives in a context of its own.
    await context.setOffline(true)
    await star.click()
    await expect(star).toHaveAttribute('aria-pressed', 'true')
    await page.goBack()
    await page.getByRole('button', { name: 'Words', exact: true }).click()
    await expect(page.getByRole('region', { name: 'My Vocabulary' })).toContainText('Unseen 1/1')
    // Still offline, so the new word has to come from what the phone itself has stored, not from
    // the memory of the page.
    await page.reload()
    await expect(word(page, 'apple')).toBeVisible()

    await context.setOffline(false)
    // The second phone opens its list only after the word was sent, or it could load the list too
    // early and miss it.
    await expect.poll(() => backend.received('POST /data/rest/v1/user_glossary_book_words').length).toBeGreaterThan(0)
    await secondPage.goto(`${backend.url}/home/glossary`)
    await expect(word(secondPage, 'apple')).toBeVisible()
  })
})
