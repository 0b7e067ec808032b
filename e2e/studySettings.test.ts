/*
 * Drives the study settings page, the book page and the learning data page in a browser, each
 * against a seeded backend. The tests go both ways: what is tapped in the page is looked up in the
 * learner's rows, and what is added to those rows has to turn up in the page. Failing answers are
 * set with `backend.behave` halfway through, so a test first sees the page work and then sees what
 * it says when the server does not.
 */
import { checkAccessibility, expect, test } from './fixture'

test('settings of a day hold at once and follow the account', async ({ page, backend }) => {
  const learner = await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog'] } })
  await page.goto('/study/settings')
  const row = (name: string) => page.getByRole('button', { name })
  await expect(row('Word Learning Order')).toContainText('Sequential')
  await expect(row('Word Review Order')).toContainText('Review First')
  await expect(row('Words per study session')).toContainText('20 words')
  await expect(row('Words per review session')).toContainText('100 words')
  await expect(row('Learning Mode')).toContainText('Rich Mode')
  await expect(row('Learning Reminder')).toContainText('Off')
  await checkAccessibility(page)

  // Stands for progress in a book. The value is there so that it can be seen to survive a
  // cancelled change of order and to go with a confirmed one.
  await page.evaluate(() => localStorage.setItem('typing_practice_position_book', '7'))
  const chooseRandom = async (answer: string) => {
    await row('Word Learning Order').click()
    await page.getByRole('button', { name: 'Random' }).click()
    await expect(page.getByRole('dialog', { name: 'Word Learning Order Changed' })).toBeVisible()
    await page.getByRole('button', { name: answer }).click()
  }
  const position = () => page.evaluate(() => localStorage.getItem('typing_practice_position_book'))
  await chooseRandom('Cancel')
  await expect(row('Word Learning Order')).toContainText('Sequential')
  expect(await position()).toBe('7')
  await chooseRandom('Confirm')
  await expect(row('Word Learning Order')).toContainText('Random')
  expect(await position()).toBeNull()

  await row('Words per review session').click()
  await page.getByRole('button', { name: '50 words' }).click()
  await page.getByRole('switch', { name: 'Word Assessment' }).click()
  // The row is polled because the page shows a choice before the server need have it.
  // `toMatchObject` allows further settings in the row, but the array must hold exactly one row.
  await expect
    .poll(() => learner.rows('user_settings'))
    .toMatchObject([
      {
        study_settings: {
          wordFetchOrder: 'WordFetchOrderOption.random',
          reviewWordsPerGroup: 50,
          assessmentEnabled: true,
        },
      },
    ])
})

test('learning data that another phone has changed is fetched again, and a failure is no success', async ({
  page,
  backend,
  shownTexts,
}) => {
  const learner = await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog'] } })
  await page.goto('/home/glossary')
  await expect(page.getByRole('button', { name: 'cat n.' })).toBeVisible()
  await page.getByRole('banner').getByRole('button', { name: 'More' }).click()
  await page.getByText('Learning Settings').click()
  const sync = async (outcome: string) => {
    await page.getByRole('button', { name: 'Sync Learning Data' }).click()
    await expect.poll(() => shownTexts).toContain(outcome)
  }
  // The id of the seeded book is known only to the backend, and the new word needs it to belong to
  // that book.
  const [book] = await learner.rows('user_glossary_books')
  const elk = { word: 'elk', user_glossary_book_id: book?.id }
  await learner.add({ statuses: { cat: 'done' }, rows: { user_glossary_book_words: [elk] } })
  await sync('Sync learning data success')
  // Holds until `mend()` is called. The page must be mended before going back, where the book is
  // looked at again.
  const mend = backend.behave('/data/*', { status: 503 })
  await sync('Failed to sync learning data')
  await expect(page.getByText('Syncing learning data...')).toBeHidden()
  mend()
  await page.goBack()
  // Of cat, dog and elk only cat is done, which leaves 2 unseen of 3.
  await expect(page.getByText('Mastered 1 Unseen 2/3')).toBeVisible()
  await expect(page.getByRole('button', { name: 'elk n.' })).toBeVisible()
})

test('the data page tells what was learned, and on which days, also in a tunnel', async ({ page, backend }) => {
  const finished = { status: 'DONE', day: '2026-03-08', start_time: '2026-03-08T12:00:00Z' }
  await backend.seed({
    rows: { user_word_learning_completion_log: [finished] },
    books: { 'My Vocabulary': ['cat', 'dog'] },
    statuses: { cat: 'done', dog: 'familiar' },
    study: [
      {
        sessionId: 'one',
        resourceType: 'word',
        resourceId: 'book',
        activityType: 'word_player',
        durationMs: 600_000,
        date: '2026-03-09',
      },
    ],
  })
  // Comes before `goto`, so that the page starts with this date and the two seeded days lie just
  // behind it.
  await page.clock.install({ time: '2026-03-10T12:00:00Z' })
  backend.behave('/v1/user/deviceLogin', { delayMs: 2000 }) // the page is there before the account
  await page.goto('/study/learning-data')
  // Cat is done and dog is familiar, and both count here.
  await expect(page.locator('dl > div', { hasText: 'Mastered Words' })).toContainText('2 words')
  await checkAccessibility(page)
  await page.getByRole('button', { name: '2026-03-09, Studied' }).click()
  // 600,000 ms are 10 minutes.
  await expect(page.getByRole('dialog', { name: 'Study Time' })).toContainText('10 minutes')

  // Only the addresses for data break. The page itself still loads, so the reload shows what it
  // can do without them: study time reports a failure, while the finished day stays marked.
  for (const address of ['/api/*', '/data/*']) backend.behave(address, { breakAfter: 0 })
  await page.reload()
  await expect(page.getByText('Your study time could not be loaded')).toBeVisible()
  await expect(page.getByRole('button', { name: '2026-03-08, Words finished' })).toBeVisible()
})
