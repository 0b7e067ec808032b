/*
 * Checks what the app does when requests are accepted but never answered. Each `behave` call
 * returns a function that ends the silence, so a test can look at the app during it and then let
 * the answers through.
 */
import { expect, test } from './fixture'

/** A network that connects and brings nothing, as in trains and cafés. */
const silence = { delayMs: Number.POSITIVE_INFINITY }

test.describe('on a new Chinese phone', () => {
  test.use({ locale: 'zh-CN', isFirstRun: true })
  test('a start without any answer says so in Chinese, and goes on with the network', async ({ page, backend }) => {
    const ends = ['/assets/l10n/*', '/api/*', '/data/*'].map((address) => backend.behave(address, silence))
    // Returns as soon as the document begins to arrive. The usual wait for the load event could
    // last as long as the silence.
    await page.goto('/', { waitUntil: 'commit' })
    await expect(page.getByRole('heading', { name: 'Tavrino 无法启动' })).toBeVisible()
    await expect(page.getByText('请检查网络连接后重试。')).toBeVisible()
    await expect(page.getByRole('button')).toHaveText(['重试'])
    // Nobody taps the retry button: the app has to go on by itself once answers come.
    for (const end of ends) end()
    await expect(page.getByRole('button', { name: '开始使用' })).toBeVisible()
  })

  test('the first questions need no server', async ({ page, backend }) => {
    backend.behave('/api/*', silence)
    await page.goto('/')
    await page.getByRole('button', { name: '开始使用' }).click()
    await expect(page.getByRole('button', { name: '简体中文' })).toBeVisible()
  })
})

test('a day ends at once, its figures follow, and no answer is lost', async ({ page, backend }) => {
  const learner = await backend.seed({ books: { 'My Vocabulary': ['cat'] } })
  await page.addInitScript(() => localStorage.setItem('learning_mode', 'LearningModeOption.typing'))
  await page.goto('/word-learning')
  const field = page.getByRole('textbox')
  await expect(field).toBeFocused()
  // The silence starts only after the field has the focus, so the word is already there and just
  // the answers and figures are held up.
  const ends = ['/api/*', '/data/*'].map((address) => backend.behave(address, silence))
  for (let time = 0; time < 3; time++) {
    // The field must have been emptied first, or the letters of the next round would be added to
    // those of the last.
    await expect(field).toHaveValue('')
    await field.pressSequentially('cat')
  }
  await expect(page.getByText("Today's learning completed")).toBeVisible()
  await expect(page.getByText('Its figures follow as soon as there is a connection.')).toBeVisible()
  for (const end of ends) end()
  // One row for each of the three typed answers, though all were given during the silence.
  await expect.poll(() => learner.rows('user_word_learning_log')).toHaveLength(3)
  await expect.poll(() => learner.rows('user_word_learning_completion_log')).toMatchObject([{ status: 'DONE' }])
})
