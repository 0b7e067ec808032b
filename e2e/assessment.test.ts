/*
 * Plays the test of mastered words, typed on the screen or printed on paper, from its offer to its
 * result. The words become mastered either by a last review in `masterWords` or by the statuses
 * that are seeded. The order in which a test asks them isn't known beforehand, so `testedWords`
 * reads it from the learner's rows once the test exists. On the screen a hidden word is an image
 * named by underscores, which `hidden` finds by length; this works because "cat" and "bird" differ
 * in theirs.
 */
import type { Page } from '@playwright/test'
import decodeQR from 'qr/decode.js'
import type { TestLearner } from '../backend/hosted/TestLearner'
import { checkAccessibility, expect, holdBack, test } from './fixture'

/**
 * 86,400,000 ms. It puts a review one day into the past, so that it is due, and later moves the
 * page's clock one day ahead.
 */
const dayMs = 24 * 60 * 60 * 1000
/** A word that is mastered once it is known again. */
const nearlyMastered = {
  learning_status: 'reviewing',
  correct_count: 3,
  interval_days: 20,
  repetition_count: 4,
  next_review_at: new Date(Date.now() - dayMs).toISOString(),
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * "cat" is looked for as "___" and "bird" as "____". Without exact, the three underscores would
 * also be found within the four. A new word of the same length as another would break this.
 */
const hidden = (page: Page, word: string) => page.getByRole('img', { name: '_'.repeat(word.length), exact: true })

/** Does the reviews of a day, after which both words are mastered. They are told apart by their lengths. */
async function masterWords(page: Page) {
  // The script runs before the app's own code on every load, so it must be added before the page
  // is opened, and the settings hold after a reload too.
  await page.addInitScript((values) => Object.assign(localStorage, values), {
    learning_mode: 'LearningModeOption.typing',
    word_assessment_enabled: 'true',
  })
  await page.goto('/word-learning')
  const first = page.getByRole('img', { name: /^_+$/ })
  // Three underscores mean that "cat" comes first and "bird" second; otherwise it is the other way
  // round.
  const isCat = (await first.getAttribute('aria-label'))?.length === 3
  for (const word of isCat ? ['cat', 'bird'] : ['bird', 'cat']) {
    await expect(hidden(page, word)).toBeVisible()
    // Keys go to whatever has the focus, so typing before the field has it would lose letters. No
    // Enter follows: the last letter completes the word.
    await expect(page.getByRole('textbox')).toBeFocused()
    await page.keyboard.type(word)
  }
  await expect(page.getByRole('heading', { name: "Today's learning completed" })).toBeVisible()
}

/** In the order in which they are asked. */
async function testedWords(learner: TestLearner) {
  // Call this only when the test is on the screen. Before that there may be no rows, and the
  // callers would go on with empty words.
  const items = await learner.rows('word_assessment_items')
  return items.toSorted((one, other) => (String(one.id) < String(other.id) ? -1 : 1)).map(({ word }) => String(word))
}

const books = { 'My Vocabulary': ['cat', 'bird'] }
const statuses = { cat: nearlyMastered, bird: nearlyMastered }

test('a word that is typed with a mistake is learned again', async ({ page, backend }) => {
  const learner = await backend.seed({ books, statuses })
  await masterWords(page)
  await expect(button(page, 'Test 2 of 2 mastered words')).toBeVisible()
  await checkAccessibility(page)
  await button(page, 'Test 2 of 2 mastered words').click()
  await expect(page.getByRole('heading', { name: 'Do you still know them?' })).toBeVisible()
  await checkAccessibility(page)
  await button(page, 'Start with 2 words').click()

  await expect(page.getByText('A wrong letter or a hint')).toBeVisible()
  const [first = '', second = ''] = await testedWords(learner)
  await expect(hidden(page, first)).toBeInViewport({ ratio: 1 })
  await checkAccessibility(page)
  await expect(page.getByRole('textbox')).toBeFocused()
  // The wrong letter is removed and the word is then typed correctly, yet it has to count as
  // failed. The second word is typed without a mistake, which gives one pass, one word to review
  // and no assisted answer.
  await page.keyboard.type('x')
  await page.keyboard.press('Backspace')
  await page.keyboard.type(first)
  await expect(hidden(page, second)).toBeInViewport({ ratio: 1 })
  await page.reload() // the test goes on where it stood
  await expect(hidden(page, second)).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('textbox')).toBeFocused()
  await page.keyboard.type(second)

  await expect(page.getByRole('heading', { name: 'Assessment complete' })).toBeVisible()
  const figure = (label: string) => page.locator('dl > div', { hasText: label }).locator('dd')
  await expect(figure('Independent passes')).toHaveText('1')
  await expect(figure('Needs review')).toHaveText('1')
  await expect(figure('Assisted answers')).toHaveText('0')
  await expect(page.getByRole('heading', { name: 'Needs review (1)' })).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: first })).toContainText('Incorrect answer')
  await checkAccessibility(page)
  await button(page, 'Done').click()

  // By the next day the failed word alone is to be learned, hence 0/1. Its image now bears the
  // word itself instead of underscores, as for a word that is shown to be learned.
  await page.clock.setSystemTime(Date.now() + dayMs)
  await page.goto('/word-learning')
  await expect(page.getByRole('heading', { name: '0/1', exact: true })).toBeVisible()
  await expect(page.getByRole('img', { name: first, exact: true })).toBeVisible()
})

test("a book's mastered words are tested from its page and from the list of its words", async ({ page, backend }) => {
  // Both statuses count as mastered, so the card says 2.
  const learner = await backend.seed({ books, statuses: { cat: 'done', bird: 'familiar' } })
  await page.goto('/home/glossary')
  const card = page.getByRole('region', { name: 'My Vocabulary' })
  await expect(card).toContainText('Mastered 2')
  await expect(card).not.toContainText('Word Assessment')
  // The setting is written after the first load, so that the card is seen without the assessment
  // before and with it after the reload.
  await page.evaluate(() => localStorage.setItem('word_assessment_enabled', 'true'))
  // While the answer is held back, the card is measured without its offer of a test. Its height
  // must be the same once the offer appears.
  const findTests = await holdBack(page, '**/rest/v1/word_assessment_sessions*')
  await page.reload()
  await expect(card.getByRole('button', { name: 'Start' })).toBeEnabled()
  const { height } = (await card.boundingBox()) ?? {}
  findTests()
  const assessment = card.getByRole('button', { name: 'Word Assessment Test 2 of 2 mastered words' })
  await expect(assessment).toBeVisible()
  expect(await card.boundingBox(), 'What lies below the card stays in its place.').toMatchObject({ height })
  await assessment.click()
  await button(page, 'Not now').click()
  await expect(button(page, 'Not now')).toBeHidden()
  await checkAccessibility(page)

  await card.getByRole('button', { name: 'To Learn' }).click()
  await page.getByRole('tab', { name: 'All' }).click()
  await button(page, 'Test 2 of 2 mastered words').click()
  await button(page, 'Start with 2 words').click()
  await expect(page.getByText('A wrong letter or a hint')).toBeVisible()
  const [first = '', second = ''] = await testedWords(learner)
  await expect(hidden(page, first)).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('textbox')).toBeFocused()
  await page.keyboard.type(first)
  await expect(hidden(page, second)).toBeInViewport({ ratio: 1 })
  // Leaving halfway keeps the first answer, and the button then offers to go on at 1 of 2.
  await page.goBack()
  await button(page, 'Go on with the test: 1 of 2 done').click()
  await expect(hidden(page, second)).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('textbox')).toBeFocused()
  // This time the second word gets the mistake, so 1 of 2 passes and the second word must turn up
  // among the unseen ones.
  await page.keyboard.type('x')
  await page.keyboard.press('Backspace')
  await page.keyboard.type(second)
  await button(page, 'Done').click()
  await expect(button(page, 'Test result: 1 of 2 passed')).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('tab', { name: 'Unseen' }).click()
  await expect(page.getByRole('tabpanel', { name: 'Unseen' }).getByRole('button', { name: second })).toBeInViewport()
})

test('who does not wait for a test is left in peace', async ({ page, backend }) => {
  const learner = await backend.seed({ books, statuses: { cat: 'done', bird: 'done' } })
  await page.addInitScript(() => localStorage.setItem('word_assessment_enabled', 'true'))
  const statistics = page.getByRole('button', { name: /^Total Study Time/ })
  await page.goto('/home/glossary?showBackButton=true')
  // The test is still being made when the learner goes back and opens the statistics.
  const makeTest = await holdBack(page, '**/rpc/create_word_assessment_batch')
  await page.getByRole('button', { name: 'Word Assessment Test 2 of 2 mastered words' }).click()
  await button(page, 'Start with 2 words').click()
  await expect(button(page, 'Start with 2 words')).toBeHidden()
  await page.goBack()
  await button(page, 'Mine').click()
  await statistics.click()
  makeTest()
  // Both rows prove that the test was made after all. What follows checks that its late arrival
  // didn't take the learner away: the tab still answers, and one step back leads to the page with
  // the statistics button.
  await expect.poll(() => learner.rows('word_assessment_items')).toHaveLength(2)
  await page.getByRole('tab', { name: 'Check-in Calendar' }).click()
  await page.goBack()
  await expect(statistics).toBeVisible()
})

test('a printed test leads to the page on which its results are entered', async ({ page, backend }) => {
  const learner = await backend.seed({ books, statuses })
  await page.addInitScript(() => {
    window.print = () => {} // the dialog stays open
  })
  await masterWords(page)
  await button(page, 'Print a paper test').click()
  await page.getByRole('menuitem', { name: 'Print a paper test' }).click()
  // The title gets its date some time after the click, so it is polled.
  await expect.poll(() => page.title()).toMatch(/^word-assessment-\d{4}-\d\d-\d\d$/)
  await page.emulateMedia({ media: 'print' })
  await expect(page.getByRole('heading', { name: '单词默写考核' })).toBeVisible()
  await expect(page.getByRole('row', { name: '鸟' })).toBeVisible()

  // One pixel of the picture for each CSS pixel, whatever the density of the screen that the test
  // runs with.
  const picture = await page.getByRole('img', { name: /assessment-grade/ }).screenshot({ scale: 'css' })
  const link = decodeQR(await readPixels(page, picture.toString('base64')))
  expect(link).toContain(`${backend.url}/glossary/assessment-grade?session_id=`)
  await page.emulateMedia({ media: 'screen' })
  await page.goto(link)
  await expect(page.getByText('Select incorrect words')).toBeVisible()
  // The wrong words are ticked, not the right ones: with "cat" ticked, "bird" counts as right.
  await page.getByRole('checkbox', { name: 'cat' }).check()
  await checkAccessibility(page)
  await button(page, 'Submit results').click()
  await expect(page.getByRole('dialog')).toContainText('1 word is right and 1 is wrong')
  await button(page, 'Confirm').click()
  await expect(page.getByRole('heading', { name: 'Paper grading' })).toBeHidden()
  const failed = { word: 'cat', learning_status: 'unseen', correct_count: 0 }
  // The row is polled because the page may close before the change can be read. "cat" began with 3
  // correct answers and must fall back to 0 and unseen.
  await expect.poll(() => learner.rows('user_word_learning_status')).toContainEqual(expect.objectContaining(failed))

  // Opened a second time, the same link must show the stored result and offer no way to submit
  // another.
  await page.goto(link)
  await expect(page.getByText('Paper results submitted')).toBeVisible()
  await expect(page.getByRole('checkbox', { name: 'cat' })).toBeChecked()
  await expect(button(page, 'Submit results')).toBeHidden()
})

/** A picture as a camera would give it, four times as large and with a white margin. */
async function readPixels(page: Page, picture: string) {
  const { data, ...size } = await page.evaluate(async (picture) => {
    const image = new Image()
    image.src = `data:image/png;base64,${picture}`
    await image.decode()
    // 80 pixels more in each direction leave a margin of 40 on every side: a picture of 100 by 100
    // gets a canvas of 480 by 480.
    const canvas = new OffscreenCanvas(image.width * 4 + 80, image.height * 4 + 80)
    const brush = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
    brush.fillStyle = 'white'
    brush.fillRect(0, 0, canvas.width, canvas.height)
    brush.drawImage(image, 40, 40, image.width * 4, image.height * 4)
    const { data, width, height } = brush.getImageData(0, 0, canvas.width, canvas.height)
    // The pixels leave the page as a plain list of numbers, four for each pixel, and are turned
    // into bytes again outside it for the decoder.
    return { data: [...data], width, height }
  }, picture)
  return { ...size, data: Uint8ClampedArray.from(data) }
}
