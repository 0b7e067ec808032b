/*
 * Learns words on the learning page in its two modes: typing a word, or answering questions about
 * it. A test seeds a book and, where needed, how far each word has come, then opens the page
 * through `learn` or `learnWithChoices`. Progress is read from the headings on the page and the
 * outcome from the rows and requests at the backend. Where a reaction depends on time, the test
 * stops the page's clock and moves it by itself.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, holdBack, test } from './fixture'

/**
 * Lies a full 24 hours back, so a review with this date is due at whatever hour the test runs.
 */
const yesterday = () => new Date(Date.now() - 24 * 60 * 60 * 1000).toISOString()
/** A word that is due. */
const due = { learning_status: 'reviewing', correct_count: 0, interval_days: 1, next_review_at: yesterday() }

/**
 * The mode and the settings have to be in the storage before the app starts, hence the init
 * script. It runs again on each reload and then writes the same values anew. Entries in `stored`
 * come last and win over the mode set here.
 */
async function learn(page: Page, mode: 'normal' | 'typing', stored: Readonly<Record<string, string>> = {}) {
  await page.addInitScript((values) => Object.assign(localStorage, values), {
    learning_mode: `LearningModeOption.${mode}`,
    ...stored,
  })
  await page.goto('/word-learning')
}

/** The first question waits a few seconds for its answers. Here it waits as long as the machine takes. */
async function learnWithChoices(page: Page) {
  // The clock is installed and stopped before the page opens and runs again once the choices are
  // there. In between the page's waiting time cannot run out.
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 10_000) // never in the page's past, however late it gets there
  await learn(page, 'normal')
  await expect(page.getByText('Choose the correct definition')).toBeVisible()
  await page.clock.resume()
}

const progress = (page: Page, text: string) =>
  expect(page.getByRole('heading', { name: text, exact: true })).toBeVisible()
/**
 * `exact` matters here because "Know" is also a part of "Not Know".
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const isCompleted = (page: Page) =>
  expect(page.getByRole('heading', { name: "Today's learning completed" })).toBeVisible()
/** What the ticket is, and what it isn't. */
const rightChoice = (page: Page) => page.getByRole('button').filter({ hasText: '票' })
/**
 * Definitions of nouns begin with "n.", which keeps the other buttons of the page out. Several
 * choices are wrong, so the first one is taken.
 */
const wrongChoice = (page: Page) => page.getByRole('button').filter({ hasText: /^n\./, hasNotText: '票' }).first()

/** Types the word that is asked, until another one comes. */
async function typeWord(page: Page) {
  // The card is the picture whose name is one word in small letters, and that name is the word to
  // type.
  const card = page.getByRole('img', { name: /^[a-z]+$/ })
  const word = (await card.getAttribute('aria-label')) ?? ''
  // Keys go to whatever has the focus, so typing before the field has it would lose letters.
  await expect(page.getByRole('textbox')).toBeFocused()
  await page.keyboard.type(word)
  // The next call reads the card anew. If the old one were still there, the same word would be
  // typed again.
  await expect(page.getByRole('img', { name: word, exact: true })).toBeHidden()
}

test('two new words are typed three times each, and the day is done', async ({ page, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog'] } })
  await learn(page, 'typing')
  await progress(page, '0/2')
  // Two words of three rounds each make six. After five, one word has its three and the other has
  // two, hence 1/2 and a bar at 5.
  for (let round = 1; round <= 5; round++) await typeWord(page)
  await progress(page, '1/2')
  await expect(page.getByRole('progressbar', { name: 'Progress' })).toHaveAttribute('aria-valuenow', '5')
  await checkAccessibility(page)
  await typeWord(page)
  await isCompleted(page)
  await checkAccessibility(page)
  await page.setViewportSize({ width: 360, height: 600 })
  // Ratio 1 asks for the whole button to be in view on this small screen, not just an edge of it.
  await expect(button(page, 'Take a Break')).toBeInViewport({ ratio: 1 })
  await page.getByRole('tab', { name: 'Stats' }).click()
  const figure = (label: string) => page.locator('dl > div', { hasText: label })
  await expect(figure('New Words Today')).toContainText('2 words')
  await expect(figure('Review Today')).toContainText('0 words')
  const studied = () => backend.received('POST /v1/study/session').map(({ body }) => body)
  // Other sessions may have been reported too; it is enough that one of them is of this type.
  await expect.poll(studied).toContainEqual(expect.objectContaining({ activityType: 'word_memorize' }))
})

test('a new word keeps its definition to itself until the learner has answered', async ({ page, backend }) => {
  const words = ['apple', 'bread', 'chair', 'dream', 'earth', 'fruit', 'grass', 'horse', 'island', 'juice']
  const others = ['kitchen', 'lemon', 'money', 'night', 'ocean', 'paper', 'queen', 'river', 'sugar', 'table']
  await backend.seed({ books: { 'My Vocabulary': [...words, ...others] } })
  await learn(page, 'normal')
  await progress(page, '0/20')
  await expect(button(page, 'Not Know')).toBeVisible()
  await expect(button(page, 'See Definition')).toBeHidden()
  await checkAccessibility(page)
  await button(page, 'Know').click()
  await expect(button(page, 'See Definition')).toBeVisible()
  await expect(button(page, 'Mark Wrong')).toBeVisible()
  await checkAccessibility(page)
  // Saying Know once does not complete a new word, so the count stays where it was.
  await progress(page, '0/20')
  const word = await page.getByRole('heading', { level: 2 }).textContent()
  await button(page, 'Next Word').click()
  await expect(page.getByRole('heading', { level: 2 })).not.toHaveText(word ?? '')
  // The J key stands in for a tap on an answer: Next Word appears afterwards and names its own
  // key, K.
  await page.keyboard.press('j')
  await expect(button(page, 'Next Word')).toContainText('K')
})

test('a review is missed, comes again, and ends the day', { tag: '@oldest' }, async ({ page, backend, shownTexts }) => {
  await backend.seed({ books: { 'My Vocabulary': ['ticket'] }, statuses: { ticket: due } })
  await learnWithChoices(page)
  await checkAccessibility(page)
  // Moves the clock a minute on and stops it there. The colours cannot disappear while they are
  // being checked.
  await page.clock.pauseAt(Date.now() + 60_000) // the colours show for a moment only
  await wrongChoice(page).click()
  await expect(wrongChoice(page)).toHaveAttribute('data-judged', 'wrong')
  await expect(rightChoice(page)).toHaveAttribute('data-judged', 'right')
  await page.clock.resume()
  // The answer was wrong already, so there is nothing left to mark.
  await expect(button(page, 'Mark Wrong')).toBeHidden()
  await button(page, 'Next Word').click()
  // The missed word is asked again, and the day ends with this right answer. The list afterwards
  // still counts the one error.
  await rightChoice(page).click()
  await isCompleted(page)
  await expect(page.getByRole('listitem').filter({ hasText: 'ticket' })).toContainText('Error 1 time')
  await button(page, 'Learn More').click()
  // The book has a single word and that is done, so asking for more brings this message instead of
  // a new round.
  await expect.poll(() => shownTexts).toContain('No words available to learn now.')
})

test('the second tap of a double tap does not answer the next question', async ({ page, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['ticket', 'hotel'] }, statuses: { ticket: due, hotel: due } })
  await learnWithChoices(page)
  const judged = page.locator('[data-judged]')
  const choice = page.getByRole('button').filter({ hasText: /^n\./ }).first()
  // Either word may be asked first. The heading decides which definition is right below: hotel
  // begins with "h", ticket does not.
  const asked = await page.getByRole('heading', { level: 2 }).textContent()
  await page.clock.pauseAt(Date.now() + 60_000)
  await page
    .getByRole('button')
    .filter({ hasText: asked?.startsWith('h') ? '酒店' : '票' })
    .click()
  // With the clock stopped, time passes just through `runFor`. After 200 ms the next question is
  // already on the screen, but a tap on it must not count yet.
  await page.clock.runFor(200)
  await expect(page.getByRole('heading', { level: 2 })).not.toHaveText(asked ?? '')
  await choice.click({ force: true }) // it would wait until answers are taken
  await expect(judged).toHaveCount(0)
  // Now 500 ms have passed since the answer, and the same tap is taken.
  await page.clock.runFor(300)
  await choice.click()
  await expect(judged.first()).toBeVisible()
})

test('a word that the learner calls familiar has to be known the next time', async ({ page, backend, shownTexts }) => {
  const learner = await backend.seed({ books: { 'My Vocabulary': ['ticket'] }, statuses: { ticket: due } })
  await learnWithChoices(page)
  await button(page, 'Mark as familiar').click()
  await expect(page.getByText('Answer correctly without hints to mark familiar.')).toBeVisible()
  await expect.poll(() => shownTexts).toContain('Next time this word appears, answer it correctly to mark it familiar.')
  // The wish has been noted and cannot be made twice. It is fulfilled by the right answer that
  // follows, which was given without a hint.
  await expect(button(page, 'Mark as familiar')).toBeDisabled()
  await rightChoice(page).click()
  await isCompleted(page)
  await expect.poll(() => shownTexts).toContain('Word mark as familiar.')
  await expect.poll(() => learner.rows('user_word_learning_status')).toMatchObject([{ learning_status: 'familiar' }])
})

test('who wants more words gets those that are left', async ({ page, backend }) => {
  // A new word takes three right answers, so a count of 2 leaves one to give. That makes three
  // rounds enough for a group of three.
  const begun = { learning_status: 'unseen', correct_count: 2 }
  await backend.seed({
    books: { 'My Vocabulary': ['ant', 'bee', 'cat', 'dog', 'eel', 'fox'] },
    statuses: { ant: begun, bee: begun, cat: begun },
  })
  await learn(page, 'typing', { study_words_per_group: '3' })
  await progress(page, '0/3')
  for (let round = 1; round <= 3; round++) await typeWord(page)
  await isCompleted(page)
  await button(page, 'Learn More').click()
  await progress(page, '0/3')
  // The second group has to be made of the words not touched yet; none of the finished ones may
  // return.
  await expect(page.getByRole('img', { name: /^(dog|eel|fox)$/ })).toBeVisible()
})

test('who does not wait for more words is left in peace', async ({ page, backend }) => {
  const begun = { learning_status: 'unseen', correct_count: 2 }
  await backend.seed({ books: { 'My Vocabulary': ['map', 'ticket'] }, statuses: { map: begun } })
  // With one word per group, the word already begun is finished by a single round, and ticket is
  // left for later.
  await learn(page, 'typing', { study_words_per_group: '1' })
  await typeWord(page)
  await isCompleted(page)
  // Holds the request for a new session, so the learner can walk away while it is still open.
  const arrive = await holdBack(page, '**/rpc/start_new_learning_session')
  await button(page, 'Learn More').click()
  await page.goBack() // puts only the waiting away
  await expect(button(page, 'Learn More')).toBeEnabled()
  await page.goBack()
  await button(page, 'Words').click()
  await expect(page.getByRole('button', { name: '0 To Learn' })).toBeVisible()
  arrive()
  // The session that arrives late still counts, from 0 to 1, but does not pull the learner off
  // this page. Learning begins when Start is pressed.
  await expect(page.getByRole('button', { name: '1 To Learn' })).toBeVisible()
  await button(page, 'Start').click()
  await progress(page, '0/1')
  await page.goBack()
  await expect(button(page, 'Start')).toBeVisible()
})

test('ten answers in a tunnel arrive, each once', async ({ page, backend }) => {
  // Not Know never completes a word, so six words are enough for ten answers and the progress
  // stays at 0/6 to the end.
  const learner = await backend.seed({ books: { 'My Vocabulary': ['ant', 'bee', 'cat', 'dog', 'eel', 'fox'] } })
  await learn(page, 'normal')
  await progress(page, '0/6')
  // Breaks the answers of the data requests alone; the page itself can still be loaded in the
  // tunnel.
  const leaveTunnel = backend.behave('/data/*', { breakAfter: 0 })
  const answer = async (times: number) => {
    for (let time = 0; time < times; time++) {
      await button(page, 'Not Know').click()
      await button(page, 'Next Word').click()
    }
  }
  await answer(5)
  // Five answers are waiting to be sent when the page loses its memory. They have to be on the
  // phone, and five more must join them.
  await page.reload()
  await answer(5)
  leaveTunnel()
  await page.reload()
  await expect.poll(async () => (await learner.rows('user_word_learning_log')).length).toBe(10)
  await progress(page, '0/6')
  // Looks again after the page has settled. The poll above ends as soon as there are ten, and an
  // answer sent twice would show up as one too many here.
  expect(await learner.rows('user_word_learning_log')).toHaveLength(10)
})
