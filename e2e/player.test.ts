/*
 * Plays word lists and voices in the app and follows them on the visible card, in the phone's
 * media controls and in what the backend receives. The helpers button and card find things on the
 * current page, while controls reads the media session's title and presses its keys. Those keys
 * work only after an init script has put the handlers on the window, which must happen before the
 * page loads. Playback runs in real time, so its progress is awaited by polling.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, test } from './fixture'

/**
 * The exact name keeps 'Play' from matching 'PlayList' as well.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Cards that are not in view stay in the document but are inert, so this finds the current one.
 */
const card = (page: Page) => page.locator('[data-page]:not([inert]) > article')

/** What the phone's own controls show, and their keys. */
const controls = (page: Page) => ({
  title: () => page.evaluate(() => navigator.mediaSession.metadata?.title),
  // A key without a handler does nothing, and the test then fails at its next expectation.
  press: (key: string) =>
    page.evaluate((key) => (window as unknown as { keys: Record<string, () => void> }).keys[key]?.(), key),
})

test('a word list is heard, from the page and from the keys of a headset', async ({ page, backend }) => {
  // A test can't press a real headset key, so the handlers the app registers are kept by name and
  // called directly. A null handler takes its key away again.
  await page.addInitScript(() => {
    const keys: Record<string, unknown> = {}
    Object.assign(window, { keys })
    MediaSession.prototype.setActionHandler = (key, handler) => {
      keys[key] = handler
    }
  })
  const words = ['apple', 'banana', 'cherry']
  await backend.seed({
    books: { 'My Vocabulary': words },
    statuses: { apple: 'reviewing', banana: 'reviewing', cherry: 'reviewing' },
  })
  await page.goto('/home/glossary')
  await expect(page.getByText('Reviewing 3')).toBeVisible()
  await page.getByRole('button', { name: 'To Review' }).click()
  await expect(page.getByRole('tab', { name: 'Reviewing', selected: true })).toBeVisible()
  await button(page, 'Play').filter({ hasText: 'Play' }).click() // on the page below it is a picture

  const open = async () => {
    await expect(page.getByRole('heading', { name: 'Play Mode' })).toBeVisible()
    await expect(button(page, 'Play')).toHaveCount(1) // the list's own lies covered
  }
  await open()
  await expect(card(page)).toContainText('1/3')
  await expect(card(page).getByRole('button', { name: '1x 0s 1' })).toBeVisible()
  await expect(card(page)).toContainText('苹果')
  await checkAccessibility(page)
  // Back from the first card wraps round to the last one.
  await button(page, 'Previous').click()
  await expect(card(page)).toContainText('3/3')
  await button(page, 'Settings').click()
  const speed = page.getByRole('slider', { name: 'Speed' })
  await speed.press('ArrowLeft')
  await expect(speed).toHaveAttribute('aria-valuetext', '0.9x')
  await checkAccessibility(page)
  await page.goBack()
  await expect(card(page)).toContainText('0.9x')

  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Play Mode' })).toHaveCount(0)
  await button(page, 'Play').click()
  await open()
  // The place and the speed outlast the closing of the player.
  await expect(card(page)).toContainText('3/3')
  await expect(card(page)).toContainText('0.9x')

  await button(page, 'Settings').click()
  // With these off less is spoken for each word, and the list moves on sooner.
  for (const name of ['Spell the word', 'Read Explain', 'Read Sentences']) await page.getByLabel(name).uncheck()
  await page.goBack()
  const phone = controls(page)
  await button(page, 'Play').click() // the keys are the player's from its first sound on
  await expect(button(page, 'Pause')).toBeVisible()
  await phone.press('pause')
  await expect(button(page, 'Play')).toBeVisible()
  // The click is held for a second, because a long press is what opens the explanation of a word.
  await card(page).getByRole('region', { name: 'Examples' }).locator('[data-index]').first().click({ delay: 1000 })
  await expect(page.getByRole('dialog')).toBeVisible()
  await phone.press('play')
  // Playback stands at the third card, so cherry comes first and then the list wraps to apple, all
  // while the dialog is open.
  for (const word of ['cherry', 'apple']) await expect.poll(phone.title).toBe(word)
  await page.goBack() // the explanation of a word closes, and the others are heard as before
  for (const word of ['banana', 'cherry', 'apple']) await expect.poll(phone.title).toBe(word)
  await phone.press('pause')
  await expect(button(page, 'Play')).toBeVisible()
  const shown = await phone.title()
  // The list was moving until the pause, so the word is read only now. After cherry, (2 + 1) % 3
  // is 0, which is apple.
  const next = words[(words.indexOf(shown ?? '') + 1) % 3]
  await phone.press('nexttrack')
  await expect.poll(phone.title).toBe(next)
  // The key for the next track also starts a paused player again.
  await expect(button(page, 'Pause')).toBeVisible()

  await button(page, 'PlayList').click()
  await page.getByRole('dialog').getByRole('button', { name: 'banana' }).click()
  await expect(card(page)).toContainText('2/3')
  await expect(button(page, 'Pause')).toBeVisible()
  await card(page).getByRole('button', { name: 'See Definition' }).click()
  // Leaving for the definition clears the media session, so the title is gone.
  await expect.poll(phone.title).toBeUndefined()
})

// Two ways into the player that pass no list, run through the same test.
for (const [name, open] of [
  ['the collection', (page: Page) => page.goto('/glossary/player')],
  [
    'the learning book',
    async (page: Page) => {
      await page.goto('/home/glossary')
      await button(page, 'Play').click()
    },
  ],
] as const)
  test(`${name} is heard without a list, and its time counts`, async ({ page, backend }) => {
    await backend.seed({ books: { 'My Vocabulary': ['apple', 'banana'] } })
    await open(page)
    await expect(card(page)).toContainText('1/2')
    await button(page, 'Auto-Stop').click()
    await page.getByRole('dialog').getByRole('button', { name: '30 minutes' }).click()
    await button(page, 'Play').click()
    // Nobody turns the card here, so reaching the second proves that the first was played.
    await expect(card(page)).toContainText('2/2')
    await page.goBack()
    // The list must equal one entry, so a session sent twice would fail too.
    await expect
      .poll(() => backend.received('POST /v1/study/session').map(({ body }) => body))
      .toEqual([expect.objectContaining({ activityType: 'word_player', resourceType: 'word' })])
  })

test('the voice that reads articles is heard before it is chosen', async ({ page }) => {
  await page.goto('/settings/voice')
  const choice = (name: string) => button(page, name)
  await page.getByRole('tab', { name: 'Female', exact: true }).click()
  await expect(choice('Abigail')).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('tab', { name: 'Male', exact: true }).click()
  await expect(page.getByRole('tabpanel').getByRole('button', { name: 'Listen to' })).toHaveCount(21)
  await checkAccessibility(page)
  // Not awaited yet: play has to be wrapped before the tap, and the promise settles only when the
  // sound is over. An error settles it as well, so a broken sound fails at once instead of running
  // into the timeout.
  const heard = page.evaluate(
    () =>
      new Promise<string>((resolve) => {
        const { play } = HTMLMediaElement.prototype
        HTMLMediaElement.prototype.play = function () {
          for (const end of ['ended', 'error']) this.addEventListener(end, () => resolve(end))
          return play.call(this)
        }
      }),
  )
  await button(page, 'Listen to Thomas').click()
  expect(await heard).toBe('ended')
  await choice('Thomas').click()
  // The choice has to come back from storage, not from the page's memory.
  await page.reload()
  await page.getByRole('tab', { name: 'Male', exact: true }).click()
  await expect(choice('Thomas')).toHaveAttribute('aria-pressed', 'true')
})
