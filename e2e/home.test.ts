/*
 * Opens the app in a browser and checks the start page, its list of articles and the pages that
 * can be reached from there, such as the words, the account and the settings. A test first
 * arranges what the server holds or answers through `backend`, then acts on the page and waits for
 * what should appear. `backend.behave` changes the answers for a path until the function that it
 * returns is called, and `backend.received` tells which requests have arrived. Texts that may
 * vanish again quickly are looked up in `shownTexts` instead of on the page.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, holdBack, test } from './fixture'

test('only a second press of the back key leaves the app', async ({ page, shownTexts }) => {
  // Counts the warnings instead of looking for one, because the second has the same words as the
  // first and just the number tells them apart.
  const warnings = () => shownTexts.filter((text) => text === 'Press again to exit the application').length
  // The clock has to be in place before the page loads, so that the page's own timers follow it
  // and `fastForward` can move them.
  await page.clock.install()
  await page.goto('/')
  await expect(page.getByRole('button', { name: 'All Articles' })).toBeVisible()
  await page.goBack()
  await expect.poll(warnings).toBe(1)
  // Two seconds later the first press no longer counts. The next one is a first press again and
  // brings warning number two instead of leaving the app.
  await page.clock.fastForward(2000)
  // The next press has to start from the history entry with depth 1, so the test waits until the
  // page stands on it.
  await expect.poll(() => page.evaluate(() => history.state.depth)).toBe(1)
  await page.goBack()
  await expect.poll(warnings).toBe(2)
  // No time has passed since the second warning, so this press goes through, and the tab is back
  // on the blank page that it began with.
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

/**
 * Takes the last list on the page, as others may stand before it. The locator is looked up anew at
 * each use and so follows a list that is sorted or filtered meanwhile.
 */
const cards = (page: Page) => page.getByRole('list').last().getByRole('listitem')

test('home has the articles in the order and choice that the learner likes', async ({ page }) => {
  await page.goto('/')
  await expect(cards(page).first()).toContainText("Yesterday's Rice")
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Sort By' }).click()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Creation Time: Oldest First' }).click()
  // It is enough that another article comes first now, so the test need not know which one is the
  // oldest.
  await expect(cards(page).first()).not.toContainText("Yesterday's Rice")
  await page.getByRole('button', { name: 'All Articles' }).click()
  await expect(page.getByRole('dialog', { name: 'Quick Filter' })).toBeVisible()
  await checkAccessibility(page)
  // This learner has not written anything, so the filter leaves an empty list, and the invitation
  // to create an article takes its place.
  await page.getByRole('button', { name: 'Created' }).click()
  await expect(page.getByText('Create Your First Article')).toBeVisible()

  await page.reload() // the phone remembers both
  // The button carries the name of the filter in use. That it is still called Created after the
  // reload shows that the filter was kept; the first card below shows the same for the order.
  await page.getByRole('button', { name: 'Created' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'All Articles' }).click()
  await expect(cards(page).first()).toBeVisible()
  await expect(cards(page).first()).not.toContainText("Yesterday's Rice")
})

test('who has no library yet sees what there is, and a group is made where the list is filtered', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByRole('tab', { name: 'Learning Plaza', selected: true })).toBeVisible()
  await expect(page.getByRole('button', { name: /^Everyday English/ })).toBeVisible()
  await page.getByRole('tab', { name: 'My Learning Library' }).click()
  await expect(page.getByRole('button', { name: 'Create Learning Library' })).toBeVisible()

  await page.getByRole('button', { name: 'All Articles' }).click()
  await page.getByRole('button', { name: 'Create List' }).click()
  await page.getByRole('textbox').fill('Travel')
  await page.getByRole('button', { name: 'Done' }).click()
  await expect(page.getByRole('heading', { name: 'Travel' })).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Add Your First Article' })).toBeVisible()
  await page.getByRole('button', { name: 'Add Article' }).click()
  await page.getByRole('checkbox', { name: "Yesterday's Rice" }).check()
  await page.getByRole('button', { name: 'Add (1)' }).click()
  // An array as the expected value fixes the number of cards too: one pattern, so the new group
  // holds the added article and nothing else.
  await expect(cards(page)).toHaveText([/^Yesterday's Rice/])

  await page.goto('/articles') // which has no sign of the group
  await expect(page.getByRole('button', { name: /^The Wrong Train/ }).last()).toBeVisible()
})

test('libraries come to a new phone whose account comes late, and after a tunnel', async ({
  page,
  context,
  backend,
}) => {
  await page.clock.install()
  // The answer to the login is held until `open` is called, so the page runs for a while without
  // an account.
  const open = await holdBack(page, '**/v1/user/deviceLogin')
  await page.goto('/')
  // One request for the recommended libraries must have arrived before the login is let through.
  // Otherwise the test would not cover libraries that were asked for too early.
  await expect.poll(() => backend.received('/v1/learn/album/recommended').length).toBeGreaterThan(0)
  open()
  const library = page.getByRole('button', { name: /^Everyday English/ })
  await expect(library).toBeVisible()

  // From here on loading the libraries fails, which the Load failed button below confirms, until
  // `mend` is called.
  const mend = backend.behave('/v1/learn/album/*', { breakAfter: 0 })
  await page.reload()
  await page.getByRole('tab', { name: 'My Learning Library' }).click()
  await expect(page.getByRole('button', { name: 'Load failed' })).toBeVisible()
  mend()
  // Goes offline and then online again, so the loop ends with a connection. The server is mended
  // by then and nobody presses Load failed: the library has to come back because the connection
  // did.
  for (const isOffline of [true, false]) {
    await context.setOffline(isOffline)
    // The browser tells the page of the change with a delay, so the clock must not move on before
    // `navigator.onLine` has followed.
    await expect.poll(() => page.evaluate(() => navigator.onLine)).toBe(!isOffline)
    await page.clock.fastForward(2000) // the app waits until a change has settled
  }
  await expect(library).toBeVisible()
})

test('a new article is in sight, whatever the list was limited to, and opens where it was left', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'All Articles' }).click()
  // With this filter the article written below would not be in the list. The button named Created
  // further down shows that the app has changed the filter by itself.
  await page.getByRole('button', { name: 'Favorites' }).click()
  await checkAccessibility(page)
  // Without `exact` a name matches as a part of longer ones, and Create is also the beginning of
  // Created.
  await page.getByRole('button', { name: 'Create', exact: true }).click()
  await page.getByRole('button', { name: 'Write & Learn' }).click()
  // The first sentence differs from the fifteen that follow. As soon as the line being heard says
  // "Nobody saw it", playing has moved past the beginning.
  await page.getByRole('textbox').fill(`The old clock stopped. ${'Nobody saw it on that dark night. '.repeat(15)}`)
  await page.getByRole('button', { name: 'Create article' }).click()
  await expect(page.getByRole('button', { name: 'Created' })).toBeVisible()
  const card = cards(page).filter({ hasText: 'The old clock stopped' })
  await expect(card).not.toContainText('PROCESSING')

  await card.getByRole('button').first().click()
  const heard = page.locator('li[aria-current="true"]')
  await expect(heard).toContainText('Nobody saw it')
  await page.goBack()
  const place = () => page.evaluate(() => Number(JSON.parse(localStorage.global_player_state_v3).positionMs))
  // The reload throws away what the page has in memory, so it has to wait until a place beyond
  // five seconds is in the storage. That is what the player can go on from.
  await expect.poll(place).toBeGreaterThan(5000)
  await page.reload()
  await card.getByRole('button').first().click()
  await expect(heard).toContainText('Nobody saw it')
})

test('home leads to the search, to the words and to the own page', async ({ page, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog', 'owl'] } })
  await page.goto('/')
  await page.getByRole('button', { name: 'Search words' }).click()
  await expect(page.getByRole('searchbox')).toBeFocused()
  await page.goBack()
  // `exact` is needed because names are otherwise compared without regard to case, and "Search
  // words" would match as well.
  await page.getByRole('button', { name: 'Words', exact: true }).click()
  await page.getByRole('button', { name: 'Start', exact: true }).click()
  await expect(page).toHaveURL(/\/word-learning$/)
  // The first step back leaves the learning and the second the page of words, after which the Mine
  // button of home is there again.
  await page.goBack()
  await page.goBack()
  await page.getByRole('button', { name: 'Mine' }).click()
  await expect(page.getByRole('heading', { name: 'Mine' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
})

test('a word belongs to the day when another phone collects it, or when it gets its star here', async ({
  page,
  backend,
}) => {
  const learner = await backend.seed({ books: { 'My Vocabulary': ['cat'] } })
  const toLearn = (count: number) => page.getByRole('button', { name: `${count} To Learn` })
  await page.goto('/home/glossary')
  await expect(toLearn(1)).toBeVisible()
  // The new row needs the id of the book it belongs to, and the backend gave that id out while
  // seeding.
  const [book] = await learner.rows('user_glossary_books')
  // Writes the word straight into the learner's data, past the page, as another phone would. The
  // page learns of it with the reload: cat and dog make 2.
  await learner.add({ rows: { user_glossary_book_words: [{ user_glossary_book_id: book?.id, word: 'dog' }] } })
  await page.reload()
  await expect(toLearn(2)).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'Search words' }).click()
  await page.getByRole('searchbox').fill('apple')
  // The `\b` lets more text follow the word on the button but keeps out longer words such as
  // "apples".
  await page.getByRole('button', { name: /^apple\b/ }).click()
  await page.getByRole('button', { name: 'Favorite', exact: true }).first().click()
  await page.goBack()
  await page.goBack()
  await page.getByRole('button', { name: 'Words', exact: true }).click()
  // There was no reload since the star was given, so the page itself has to count apple as the
  // third word.
  await expect(toLearn(3)).toBeVisible()
})

test('the level follows a choice that the server has taken', async ({ page, backend, shownTexts }) => {
  await page.goto('/account')
  await page.getByRole('button', { name: 'Edit Profile' }).click()
  await page.getByRole('button', { name: 'English Level' }).click()
  const level = (name: string) => page.getByRole('button', { name })
  await level('Advanced').click()
  await expect(level('Advanced')).toHaveAttribute('aria-pressed', 'true')
  await checkAccessibility(page)
  // From now on saving is answered with an error code, so the next choice is refused.
  backend.behave('/v1/user/vocabulary/save', { code: 500 })
  await level('Beginner').click()
  // The message has to come first. Before it, Advanced could still be pressed just because the
  // answer had not arrived, and the check after it would prove nothing.
  await expect.poll(() => shownTexts).toContain('Save failed')
  await expect(level('Advanced')).toHaveAttribute('aria-pressed', 'true')
  await page.goBack()
  await expect(page.getByRole('button', { name: 'English Level' })).toContainText('C1')
})

test('the way back is the same in an older Safari', async ({ page }) => {
  // Runs before the scripts of the page, which then find no Navigation API and have to manage the
  // way back without it.
  await page.addInitScript(() => void Reflect.deleteProperty(window, 'navigation'))
  await page.goto('/home/mine')
  const language = page.getByRole('button', { name: 'App Language' })
  // Tries the button on the page and the back key in turn. They are functions so that each acts
  // when its turn comes, after the language page has been opened again.
  for (const goBack of [() => page.getByRole('button', { name: 'Back' }).click(), () => page.goBack()]) {
    await language.click()
    await expect(page).toHaveURL(/language$/)
    await goBack()
    await expect(page).toHaveURL(/mine$/)
  }
  await expect(language).toBeVisible()
})

test('a double tap opens a page and answers nothing on it', async ({ page, context, backend }) => {
  await page.goto('/account')
  await page.getByRole('button', { name: 'Edit Profile' }).click()
  const goals = page.getByRole('button', { name: 'Learning Goals' })
  await goals.click({ trial: true }) // waits until this page itself has arrived
  // The place is measured now, since the next page will lie over the button when the second tap
  // falls. That tap goes to bare coordinates: a box at x 20 with a width of 300 is tapped at 170.
  const { x = 0, y = 0, width = 0, height = 0 } = (await goals.boundingBox()) ?? {}
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
  // The second tap comes when the page is nearly there.
  const devTools = await context.newCDPSession(page)
  await devTools.send('Animation.enable')
  // At rate 0 animations stand still, so the change of pages can be held at a chosen moment
  // however slow the machine is.
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 0 })
  await goals.tap()
  const exams = page.getByRole('button', { name: 'Exam Preparation' })
  await expect(exams).toBeVisible()
  await page.evaluate(() => {
    const isTimed = ({ timeline }: Animation) => timeline === document.timeline // others follow the scrolling
    for (const animation of document.getAnimations().filter(isTimed)) animation.currentTime = 240
  })
  await tap()
  await devTools.send('Animation.setPlaybackRate', { playbackRate: 1 })
  await exams.click()
  await expect(exams).toHaveAttribute('aria-pressed', 'true')
  // The array must match in length too. One save with the goal chosen by `exams.click()` means
  // that the second tap has not answered anything.
  expect(backend.received('/v1/user/guide/save').map(({ body }) => body)).toMatchObject([{ goals: 'exam_preparation' }])
})

test('the activity that the server names opens inside the app', async ({ page, backend }) => {
  // The test answers for this host itself, so the request needs no network.
  await page.route('https://activity.test/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: 'Win a book' }),
  )
  backend.behave('/v5/app/config', {
    // Both levels are copied before the one value is replaced; without the inner copy the other
    // server settings would be lost.
    change: (usual) => ({ ...usual, serverConfig: { ...usual.serverConfig, giftButtonUrl: 'https://activity.test/' } }),
  })
  await page.goto('/home/mine') // fetches the configuration
  // Opening another address drops a request that is still under way, so the test first waits until
  // the setting is in the stored profile. The `?.` covers the time before it gets there.
  await expect
    .poll(() => page.evaluate(() => JSON.parse(localStorage.profile).appConfigInfo?.serverConfig?.giftButtonUrl))
    .toBe('https://activity.test/')
  await page.goto('/')
  await page.getByRole('button', { name: 'More' }).click()
  await page.getByRole('menuitem', { name: 'Activity' }).click()
  await expect(page.frameLocator('iframe').getByText('Win a book')).toBeVisible()
})
