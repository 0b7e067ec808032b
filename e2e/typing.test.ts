/*
 * Plays a learner at the typing exercise: keys go to the page's text box, and the cards are read
 * by the accessible names of their letters. A word counts as reached only when its card is fully
 * in view, and the next word is typed after that. Progress and preferences outlive a page, so the
 * tests leave the exercise, open it again and look at what was kept. Each test seeds its own
 * learner, from several books down to none.
 */
import { randomUUID } from 'node:crypto'
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, swipe, test } from './fixture'

/**
 * The name is what the card shows, with an underscore for each hidden letter, so dog without its
 * consonants is `_o_`. It must be exact, or a short name would also find longer ones.
 */
const letters = (page: Page, word: string) => page.getByRole('img', { name: word, exact: true })
/**
 * Finds the value beside a label in a description list. The label must match in full, and a page
 * may show the same label twice, which is why some callers take the first.
 */
const figure = (page: Page, name: string) => page.locator(`div:has(> dt:text-is("${name}")) > dd`)

/** Types words one after the other, each when its card is there. */
async function type(page: Page, ...words: string[]) {
  for (const word of words) {
    // The keyboard does not wait for a card as a click waits for its button. Without this line the
    // letters could be typed while the previous word is still leaving.
    await expect(letters(page, word)).toBeInViewport({ ratio: 1 })
    await page.keyboard.type(word)
  }
}

test('a list of words is typed, and its mistakes are remembered until they are deleted', { tag: '@oldest' }, async ({
  page,
  backend,
  shownTexts,
}) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog'] } })
  await page.goto('/glossary/typing')
  await expect(page.getByRole('heading', { name: 'Typing Practice' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Tap to Start Practice' }).click()
  await expect(page.getByRole('textbox')).toBeFocused()
  // One mistake, taken back. Backspace is not counted: c, x, a, t and then d, o, g make 7 presses,
  // 6 of them right, which is 85.7 % and shown as 86%.
  for (const key of ['c', 'x', 'Backspace', 'a', 't']) await page.keyboard.press(key)
  await type(page, 'dog')
  await expect(figure(page, 'Key Presses')).toHaveText('7')
  await expect(figure(page, 'Accuracy').first()).toHaveText('86%')

  await expect(page.getByRole('heading', { name: 'Practice Result' })).toBeVisible()
  await expect(page.getByText('Congratulations!')).toBeVisible()
  // The same 6 of 7, here without the fraction.
  await expect(page.getByText('85%')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Dictate Words' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Practice Again' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Close' }).click()
  await expect(page.getByRole('heading', { name: 'Practice Result' })).toBeHidden()
  await expect(page.getByRole('heading', { name: 'Typing Practice' })).toBeHidden()

  await page.goto('/glossary/typing')
  await page.getByRole('button', { name: 'Typing Statistics' }).click()
  const card = page.getByRole('listitem').filter({ hasText: 'cat' })
  // Of the four letters pressed for cat one was wrong, hence 25.0%.
  for (const text of ['1 error', '1 practice', '25.0%']) await expect(card).toContainText(text)
  await checkAccessibility(page)
  await page.getByRole('tab', { name: 'Heatmap' }).click()
  await expect(figure(page, 'Total Words')).toHaveText('2')
  await expect(figure(page, 'Days Practiced')).toHaveText('1')
  await page.getByRole('tab', { name: 'Trends' }).click()
  await expect(page.getByRole('heading', { name: 'Accuracy Trend' })).toBeInViewport()
  await checkAccessibility(page)

  await page.getByRole('tab', { name: 'Mistakes' }).click()
  // Swiping works with coordinates, so the card has to be back in view after the change of tabs.
  await expect(card).toBeInViewport({ ratio: 1 })
  await swipe(page, card)
  await card.getByRole('button', { name: 'Delete' }).click()
  // The row and the dialog both have a button named Delete, so the second one is looked for inside
  // the dialog.
  const dialog = page.getByRole('dialog', { name: 'Delete Mistake' })
  await dialog.getByRole('button', { name: 'Delete' }).click()
  await expect.poll(() => shownTexts).toContain('Mistake deleted successfully')
  await expect(page.getByText('No mistakes yet!')).toBeVisible()
})

test('a book of the catalogue is typed in chapters, and begins anew after the last one', async ({ page, backend }) => {
  const id = randomUUID()
  const book = { id, name: 'Feelings', type: 'system', glossary_book_id: 'feelings-en_US', is_default: false }
  const learner = await backend.seed({ rows: { user_glossary_books: [book] } })
  await page.route('**/word-books/*', (route) =>
    route.fulfill({ json: { result: ['happy', 'sad', 'angry', 'afraid', 'tired'] } }),
  )
  const position = `typing_practice_position_${id}`
  // Storage belongs to an origin, so a page of the app must be open before anything can be put
  // there.
  await page.goto('/')
  // Position 4 counts from zero and means the fifth word, tired. With 2 words in a chapter it
  // falls into chapter 3, where it is the only one.
  await page.evaluate((values) => Object.assign(localStorage, values), {
    [`current_user_glossary_book_id_${learner.userId}`]: id,
    [position]: '4',
    typing_practice_words_per_chapter: '2',
  })
  await page.goto('/glossary/typing')
  await page.getByRole('button', { name: 'Tap to Start Practice' }).click()
  await expect(page.getByRole('heading', { name: 'Chapter 3' })).toBeVisible()
  await page.getByRole('button', { name: 'Favorite' }).click()
  await expect(page.getByRole('button', { name: 'Favorite', pressed: true })).toBeVisible()
  await expect.poll(() => learner.rows('user_glossary_book_words')).toMatchObject([{ word: 'tired' }])
  await type(page, 'tired')
  await page.getByRole('button', { name: 'Complete Learning' }).click()
  await expect(page.getByRole('heading', { name: 'Chapter 3' })).toBeHidden()
  // Read once, without polling: the new position has to be stored by the time the chapter has
  // gone.
  expect(await page.evaluate((key) => localStorage.getItem(key), position)).toBe('0')
})

test('words are practised again, dictated, and left in the middle', async ({ page, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog', 'owl'] } })
  await page.goto('/glossary/typing')
  await page.getByRole('button', { name: 'Tap to Start Practice' }).click()
  await type(page, 'cat', 'dog', 'owl')
  await page.getByRole('button', { name: 'Practice Again' }).click()
  await type(page, 'cat')

  // The settings hold at once, and the keyboard is back when they are closed.
  await page.getByRole('button', { name: 'Settings' }).click()
  // Dictation hides letters, and the method chosen next decides which: dog becomes `_o_` and owl
  // becomes `o__`.
  await page.getByRole('switch', { name: 'Dictation Mode' }).click()
  await page.getByRole('button', { name: 'Typing Method' }).click()
  await page.getByRole('button', { name: 'Hide Consonants' }).click()
  await expect(page.getByRole('button', { name: 'Typing Method' })).toContainText('Hide Consonants')
  await checkAccessibility(page)
  await page.goBack()
  await expect(letters(page, '_o_')).toBeVisible()
  await expect(page.getByRole('textbox')).toBeFocused()
  await page.keyboard.type('dog')
  await expect(letters(page, 'o__')).toBeInViewport({ ratio: 1 })
  await page.keyboard.type('owl')
  await page.getByRole('button', { name: 'Dictate Words' }).click()
  // Here whole words are hidden, so the cards look alike and the first one is taken. Once cat is
  // typed its card no longer matches, and the first is dog.
  await expect(letters(page, '___').first()).toBeInViewport({ ratio: 1 })
  await page.keyboard.type('ca')
  await expect(letters(page, 'ca_')).toBeVisible()
  await page.keyboard.type('t')
  await expect(letters(page, '___').first()).toBeInViewport({ ratio: 1 })
  await page.keyboard.type('d')
  await expect(letters(page, 'd__')).toBeVisible()

  await page.goBack()
  await page.goto('/glossary/typing')
  await page.getByRole('button', { name: 'Tap to Start Practice' }).click()
  // It goes on with dog, which was left after one letter. The hidden consonants are kept as a
  // setting, while hiding whole words ended with that round.
  await expect(letters(page, '_o_')).toBeInViewport({ ratio: 1 })
})

test('who has no words yet chooses a book on the way to the exercise', async ({ page, backend }) => {
  // An account without books, so the exercise has nothing to offer but the choice of one.
  await backend.seed()
  await page.goto('/glossary/typing')
  await page.getByRole('button', { name: 'Choose a word book' }).click()
  await page.getByRole('tab', { name: '日常生活' }).click()
  await page.getByRole('button', { name: '天气英语' }).click()
  await page.getByRole('button', { name: 'Setup Complete' }).click()
  await expect(page.getByRole('button', { name: 'Tap to Start Practice' })).toBeVisible()
})
