/*
 * Follows the sentence player through listening, dictation, work without a network and play in the
 * background. keep seeds a learner's sentences and returns the learner, whose rows show later what
 * the backend stored. row opens a sentence from the list, card reads the current one, and dictate
 * goes on from there to writing by ear. Places such as "2 / 3" on the card tell how far playback
 * has come, and since it moves by itself they are awaited, not read once.
 */
import { randomUUID } from 'node:crypto'
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server'
import { Finger, middleOf } from './finger'
import { checkAccessibility, expect, test, turnApp } from './fixture'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Other cards are in the document too, but inert.
 */
const card = (page: Page) => page.locator('[data-page]:not([inert]) > article')
const row = (page: Page, sentence: string) => page.getByRole('listitem').getByText(sentence)

/** A learner with these sentences, in their order. */
function keep(backend: Backend, ...sentences: string[]) {
  const id = randomUUID()
  // Each sentence is dated one second before the one ahead of it: the first is 1 s old, the third
  // 3 s. With the newest on top, the list keeps the order of the arguments.
  const rows = sentences.map((sentence, at) => ({
    user_sentence_book_id: id,
    sentence,
    source_type: 'manual',
    created_at: new Date(Date.now() - (at + 1) * 1000),
  }))
  return backend.seed({
    rows: {
      user_sentence_books: [{ id, name: 'My Sentences', is_default: true }],
      user_sentence_book_sentences: rows,
    },
  })
}

async function dictate(page: Page, sentence: string) {
  await row(page, sentence).click()
  await button(page, 'Select Mode').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Dictation' }).click()
  // Keys go to whatever has the focus, so typing may start only after this.
  await expect(page.getByRole('textbox')).toBeFocused()
}

test('sentences are heard card after card, as the learner likes them', async ({ page, backend }) => {
  await keep(backend, 'One.', 'Two.', 'Three.')
  await page.goto('/sentence-library')
  await row(page, 'Two.').click()
  await expect(page.getByRole('heading', { name: 'Sentence Player' })).toBeVisible()
  await expect(card(page)).toContainText('2 / 3')
  await expect(card(page).getByRole('button', { name: '1x 0s 1' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Play', exact: true }).last().click()
  // From the second card it goes on to the third and then wraps to the first.
  await expect(card(page)).toContainText('3 / 3')
  await expect(card(page)).toContainText('1 / 3')
  await button(page, 'Pause').click()
  // The card's text starts with its number, so the first character is enough as long as there are
  // fewer than ten sentences.
  const place = Number((await card(page).textContent())?.[0])
  const finger = await Finger.on(page)
  const { y } = await middleOf(card(page).locator('[data-index]').first()) // beside the text, which could scroll
  // A drag to the left turns to the next card.
  await finger.drag({ x: 340, y }, { x: 60, y })
  await finger.up()
  // From the third card, (3 % 3) + 1 is 1, so the drag wraps as playback does.
  await expect(card(page)).toContainText(`${(place % 3) + 1} / 3`)

  await card(page).getByRole('button', { name: '1x 0s 1' }).click()
  const speed = page.getByRole('slider', { name: 'Speed' })
  await speed.press('ArrowRight')
  await expect(speed).toHaveAttribute('aria-valuetext', '1.25x')
  // End takes the slider to its last position, which stands for endless repeats and shows as ∞.
  await page.getByRole('slider', { name: 'Loop Count (times)' }).press('End')
  await checkAccessibility(page)
  await page.goBack()
  await expect(card(page).getByRole('button', { name: '1.25x 0s ∞' })).toBeVisible()
  await page.reload()
  await row(page, 'Three.').click()
  // The settings outlast the reload and hold for another sentence too.
  await expect(card(page).getByRole('button', { name: '1.25x 0s ∞' })).toBeVisible()
})

test('the player waits while a word is explained, and then says the sentence again', async ({ page, backend }) => {
  await keep(backend, 'The wind is strong.', 'Two.')
  await page.goto('/sentence-library')
  await row(page, 'The wind is strong.').click()
  await expect(card(page)).toContainText('1 / 2')
  await card(page).getByRole('button', { name: '1x 0s 1' }).click()
  await page.getByRole('slider', { name: 'Loop Count (times)' }).press('End') // it stays at the sentence
  await page.goBack()
  await page.getByRole('button', { name: 'Play', exact: true }).last().click()
  await expect(button(page, 'Pause')).toBeVisible()
  // Held for a second, because a long press opens the explanation and a short tap doesn't.
  await card(page).locator('[data-index]').first().click({ delay: 1000 })
  await expect(page.getByRole('dialog')).toBeVisible()
  await expect(page.getByText('Pause', { exact: true })).toBeHidden()
  await page.goBack()
  // Closing the explanation is enough; nobody taps Play again.
  await expect(button(page, 'Pause')).toBeVisible()
})

test('a sentence is written by ear, and the word that was missed is collected', async ({
  page,
  backend,
  shownTexts,
}) => {
  const learner = await keep(backend, 'Hello, world!')
  await page.goto('/sentence-library')
  await dictate(page, 'Hello, world!')
  await checkAccessibility(page)
  // No space or punctuation is typed, as the field moves on to the next word by itself. The x is a
  // mistake in the second word, and taking it back doesn't undo it: the word still counts as
  // missed.
  for (const key of ['h', 'e', 'l', 'l', 'o', 'x', 'Backspace', 'w', 'o', 'r', 'l', 'd']) await page.keyboard.press(key)

  await expect(page.getByRole('heading', { name: 'Spelling Statistics' })).toBeVisible()
  // Finds the value beside a label by the label's exact text.
  const figure = (name: string) => page.locator(`div:has(> dt:text-is("${name}")) > dd`)
  await expect(figure('Completed Sentences')).toHaveText('1 sentence')
  await expect(figure('Spelled Words')).toHaveText('2 words')
  // One of two words was written without a mistake.
  await expect(figure('Accuracy')).toHaveText('50 %')
  await expect(page.getByRole('listitem').filter({ hasText: 'world' })).toContainText('世界')
  await checkAccessibility(page)
  await button(page, 'Import to Glossary').click()
  await expect.poll(() => shownTexts).toContain('Imported 1 word to glossary')
  await expect(button(page, 'Favorite')).toHaveAttribute('aria-pressed', 'true')
  await button(page, 'Finish Practice').click()
  await expect(page.getByRole('heading', { name: 'Spelling Statistics' })).toBeHidden()
  await page.getByRole('button', { name: 'Back' }).last().click()

  // Positions count from 0, so the second word has position 1.
  await expect
    .poll(() => learner.rows('sentence_dictation_word_mistakes'))
    .toMatchObject([{ word: 'world', position: 1 }])
  expect(await learner.rows('sentence_dictation_records')).toMatchObject([{ accuracy: 50, total_words: 2 }])
})

test.describe('in a tunnel', () => {
  // The reload without a network can only be answered by the service worker, so this group lets it
  // run.
  test.use({ serviceWorkers: 'allow' })

  test('what is written there reaches the backend once, after a reload', async ({ page, context, backend }) => {
    const learner = await keep(backend, 'Ants.', 'Bees.')
    await page.goto('/sentence-library')
    await expect(row(page, 'Ants.')).toBeVisible()
    // Going offline before the worker is ready would leave the reload with nothing to load. The
    // empty then keeps evaluate from handing back the registration.
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
    await context.setOffline(true)
    await dictate(page, 'Ants.')
    await page.keyboard.type('ants')
    // The first sentence is finished once the next card shows, so its record exists before the
    // reload.
    await expect(card(page)).toContainText('2 / 2')
    // Still offline: the record must survive in the browser's storage, since the page's memory is
    // lost here.
    await page.reload()
    await expect(row(page, 'Ants.')).toBeVisible()
    await context.setOffline(false)
    const lookAway = async () => {
      for (const state of ['hidden', 'visible'] as const) await turnApp(page, state)
    }
    await lookAway() // once it is reloaded, this browser doesn't tell that the network is back
    await expect.poll(() => learner.rows('sentence_dictation_records')).toMatchObject([{ accuracy: 100 }])
    // Another return and another reload give the app two more occasions to send the record, and
    // there must still be only one.
    await lookAway()
    await page.reload()
    await expect(row(page, 'Ants.')).toBeVisible()
    expect(await learner.rows('sentence_dictation_records')).toHaveLength(1)
  })
})

test('in the pocket it goes on, and a headset turns the cards', async ({ page, backend }) => {
  // Keeps the handlers the app registers, so that press can call them as a headset would. It has
  // to be in place before the page loads.
  await page.addInitScript(() => {
    const keys: Record<string, unknown> = {}
    Object.assign(window, { keys })
    MediaSession.prototype.setActionHandler = (key, handler) => {
      keys[key] = handler
    }
  })
  const press = (key: string) =>
    page.evaluate((key) => (window as unknown as { keys: Record<string, () => void> }).keys[key]?.(), key)
  await keep(backend, 'One.', 'Two.', 'Three.')
  await page.goto('/sentence-library')
  await row(page, 'One.').click()
  await expect(card(page)).toContainText('1 / 3')
  await page.getByRole('button', { name: 'Play', exact: true }).last().click()
  // From here on the cards must turn although the app is hidden.
  await turnApp(page, 'hidden')
  for (const place of ['2 / 3', '3 / 3', '1 / 3']) await expect(card(page)).toContainText(place)
  await press('pause')
  await expect(button(page, 'Play').last()).toBeVisible()
  // Read after the pause, when the card no longer changes by itself.
  const before = Number((await card(page).textContent())?.[0])
  await press('nexttrack')
  await expect(card(page)).toContainText(`${(before % 3) + 1} / 3`)
  await turnApp(page, 'visible')
  await page.getByRole('button', { name: 'Back' }).last().click()
  // Hiding the app must not split the time: leaving the player yields a single session.
  await expect
    .poll(() => backend.received('POST /v1/study/session').map(({ body }) => body))
    .toEqual([expect.objectContaining({ activityType: 'sentence_player', resourceType: 'sentence' })])
})
