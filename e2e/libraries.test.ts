/*
 * Checks how a learner collects and arranges articles: the records of reading, groups, and
 * libraries, their own as well as those of the plaza. Where making the articles is not the point,
 * a test signs in as the learner and creates them through requests to the backend before the page
 * opens. It then works on the page and compares the rows of a list, often in their exact order. A
 * reload or a second browser shows what has really reached the server.
 */
import type { Page } from '@playwright/test'
import { ask, signIn } from '../backend/ask'
import { publishedLibraries } from '../backend/libraries/published'
import type { Backend } from '../backend/server'
import { dragRow } from './dragRow'
import { checkAccessibility, expect, swipe, test } from './fixture'

/**
 * Compares the whole name including its case. That keeps Remove, which opens a question, apart
 * from REMOVE, which confirms it.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Takes the list items of the whole page, so a test that shows more than one list has to narrow
 * them down.
 */
const rows = (page: Page) => page.getByRole('listitem')

/** The learner whom all browsers of this test share. */
async function signInLearner(backend: Backend) {
  // The learner is seeded first and then signed in. The token lets a test create things in the
  // account that the page shows.
  await backend.seed()
  return signIn(backend)
}

test('what a learner has read, grouped and collected is in one place', async ({ page, backend }) => {
  const token = await signInLearner(backend)
  await ask(backend, 'POST', '/v1/learn/article/category/create', { json: { name: 'Travel' }, token })
  await page.goto('/home/article?showBackButton=true')
  await expect(page.getByText('0/7 Days Goal')).toBeVisible()
  await expect(page.getByRole('button', { name: /^Travel/ })).toBeVisible()
  await expect(page.getByRole('button', { name: /^All articles/ })).toContainText('6 articles')
  await checkAccessibility(page)
  await button(page, 'Start Learning').first().click()
  await expect(page.getByRole('heading', { name: "Yesterday's Rice" })).toBeVisible()
  await page.goBack()
  // Opening an article once is enough to make a record of it.
  await expect(button(page, 'Learning Records (1)')).toBeVisible()

  // There is a single tab at this point. The tab for libraries is used further down, after one has
  // been collected.
  await expect(page.getByRole('tab')).toHaveCount(1)
  await page.getByRole('button', { name: /^On the Road/ }).click()
  await button(page, 'Favorite').click()
  await expect(button(page, 'Unfavorite')).toBeVisible()
  await page.goBack()
  await button(page, 'Group').click()
  await page.getByRole('tab', { name: 'Learning Library' }).click()
  // Counts the visible rows alone, as a panel that is not shown may have list items too. The array
  // allows exactly one.
  await expect(rows(page).filter({ visible: true })).toHaveText([/^On the Road/])
  await page.getByRole('tab', { name: 'Article' }).click()
  await expect(button(page, 'Learning Records (1)')).toBeVisible()
  // What the press on Group did holds while the tabs change: the records are there, but the group
  // stays away.
  await expect(page.getByRole('button', { name: /^Travel/ })).toBeHidden()
})

test('a group is made, and articles are put into it', async ({ page, shownTexts }) => {
  await page.goto('/articleCategories')
  await expect(page.getByText('No groups yet')).toBeVisible()
  await checkAccessibility(page)
  await button(page, 'Create Group').click()
  const sheet = page.getByRole('dialog')
  // Without a name there is nothing to create, so the button cannot be pressed yet.
  await expect(sheet.getByRole('button', { name: 'Done' })).toBeDisabled()
  await sheet.getByRole('textbox').fill(' Travel ')
  await sheet.getByRole('button', { name: 'Done' }).click()
  await expect.poll(() => shownTexts).toContain('Create group successfully')

  await page.getByRole('button', { name: /^Travel/ }).click()
  await expect(page.getByRole('heading', { name: 'Add Your First Article' })).toBeVisible()
  await checkAccessibility(page)
  await button(page, 'Add Article').click()
  await expect(page.getByRole('heading', { name: 'Add to Travel' })).toBeVisible()
  for (const name of ["Yesterday's Rice", 'The Wrong Train']) await page.getByRole('checkbox', { name }).check()
  await checkAccessibility(page)
  await button(page, 'Search').click()
  // The search takes Yesterday's Rice out of sight although it is checked. Emptying the field must
  // bring it back still checked, and the button below counts both.
  await page.getByRole('searchbox').fill('train')
  await expect(page.getByRole('checkbox', { name: "Yesterday's Rice" })).toBeHidden()
  await page.getByRole('searchbox').fill('')
  await expect(page.getByRole('checkbox', { name: "Yesterday's Rice" })).toBeChecked()
  await expect(page.getByRole('searchbox')).toBeFocused()
  await button(page, 'Add (2)').click()
  await expect.poll(() => shownTexts).toContain('Added 2 articles')
  await expect(rows(page)).toHaveText([/^Yesterday's Rice/, /^The Wrong Train/])
  await page.goBack()
  await expect(page.getByRole('button', { name: /^Travel/ })).toContainText('2 articles')
})

test('a library is made, filled and put into another order', async ({ page, context, backend, shownTexts }) => {
  const token = await signInLearner(backend)
  // Creates the articles one after the other, so that their order in time is certain.
  for (const text of ['Letter one', 'Letter two', 'Letter three'])
    await ask(backend, 'POST', '/v3/learn/article/create', { json: { text }, token })

  await page.goto('/learning-library')
  await expect(page.getByRole('heading', { name: 'My Learning Library' })).toBeVisible()
  await checkAccessibility(page)
  await button(page, 'New').click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Letters')
  // A name alone is not enough; the description is needed before the library can be made.
  await expect(button(page, 'Done')).toBeDisabled()
  await page.getByRole('textbox', { name: 'Description' }).fill('All that I have written')
  await checkAccessibility(page)
  await button(page, 'Done').click()
  await expect.poll(() => shownTexts).toContain('Create learning library successfully')
  await expect(page.getByRole('heading', { name: 'Add Your First Article' })).toBeVisible()
  await expect(page.getByRole('main').getByText('0 articles').last()).toBeVisible()
  await checkAccessibility(page)

  await button(page, 'New Article').click()
  await expect(page.getByRole('button', { name: /^Document/ })).toBeVisible()
  // An article made from within a library can come from a document, but audio or video is not on
  // offer here.
  await expect(page.getByText('Audio or video')).toBeHidden()
  await page.goBack()
  await button(page, 'Select Article').click()
  for (const name of ['Letter one', 'Letter two', 'Letter three']) await page.getByRole('checkbox', { name }).check()
  await button(page, 'Add (3)').click()
  await expect(rows(page)).toHaveText([/^Letter one/, /^Letter two/, /^Letter three/])

  await button(page, 'Select and sort').click()
  await checkAccessibility(page)
  // The first row goes behind the last: one, two, three becomes two, three, one.
  await dragRow(page, rows(page).first(), rows(page).last())
  await button(page, 'Done').click()
  // The reload has to wait until the new order has reached the server. The length also shows that
  // dragging and Done together send it once.
  await expect.poll(() => backend.received('POST /v1/learn/album/article/order')).toHaveLength(1)
  await page.reload()
  await expect(rows(page)).toHaveText([/^Letter two/, /^Letter three/, /^Letter one/])

  await button(page, 'Select and sort').click()
  // Makes three, one, two on the screen. As the server cannot be reached after that, Done must put
  // the list back to two, three, one, the last order that was saved.
  await dragRow(page, rows(page).first(), rows(page).last())
  await expect(rows(page)).toHaveText([/^Letter three/, /^Letter one/, /^Letter two/])
  await context.setOffline(true)
  await button(page, 'Done').click()
  await expect(rows(page)).toHaveText([/^Letter two/, /^Letter three/, /^Letter one/])
})

test('a long library is searched while it is put in order, changed and deleted', async ({
  page,
  backend,
  shownTexts,
}) => {
  const token = await signInLearner(backend)
  // Sends a request as the learner and gives back its result, of which the tests need the id. The
  // type is merely asserted, not checked.
  const make = async (path: string, json: object) =>
    (await ask(backend, 'POST', path, { json, token })).result as { id: string }
  const album = await make('/v1/learn/album/create', { name: 'Letters', description: 'Mine' })
  const articleIds: string[] = []
  // Makes 25 articles, Letter 10 to Letter 34. The numbers have two digits throughout, so a search
  // for "Letter 3" finds 30 to 34 and nothing else.
  for (let number = 10; number < 35; number++)
    articleIds.push((await make('/v3/learn/article/create', { text: `Letter ${number}` })).id)
  await make('/v2/learn/album/articles/add', { albumId: album.id, articleIds })

  // Index 22 is the article with number 10 + 22, Letter 32. It lies far down, so the page has to
  // scroll to it by itself.
  await page.goto(`/album?id=${album.id}&articleId=${articleIds[22]}`)
  await expect(page.getByText('Letter 32')).toBeInViewport()
  await button(page, 'Select and sort').click()
  await button(page, 'Search').click()
  await expect(rows(page).first()).toContainText('Letter 10')
  await button(page, 'Cancel').hover() // it stands still once the search has opened
  await dragRow(page, rows(page).first(), rows(page).nth(1))
  await page.getByRole('searchbox').fill('Letter 3')
  await expect(rows(page)).toHaveCount(5)
  // Done has not been pressed since the row was moved, yet the order has been sent, and once.
  await expect.poll(() => backend.received('POST /v1/learn/album/article/order')).toHaveLength(1)
  // With a search open, this selects the five rows found and not the whole library, as the message
  // about 5 removed articles confirms.
  await button(page, 'Select All').click()
  await button(page, 'Remove').click()
  await button(page, 'REMOVE').click()
  await expect.poll(() => shownTexts).toContain('Removed 5 articles')
  await button(page, 'Cancel').click()
  // Without the search the rest is back. It runs from 10 to 29, with the first two swapped, so the
  // first row still begins with "Letter 1".
  await expect(rows(page).first()).toContainText('Letter 1')
  await button(page, 'Done').click()

  await button(page, 'More').click()
  await page.getByRole('menuitem', { name: 'Edit' }).click()
  await page.getByRole('textbox', { name: 'Name' }).fill('Old letters')
  await button(page, 'Save').click()
  await expect(page.getByRole('heading', { name: 'Old letters' })).toBeVisible()
  await button(page, 'More').click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await button(page, 'DELETE').click()
  await expect(page.getByRole('heading', { name: 'Old letters' })).toBeHidden()
  // The list of libraries has to open normally after one of them is gone.
  await page.goto('/learning-library')
  await expect(page.getByRole('heading', { name: 'My Learning Library' })).toBeVisible()
})

test('the library of a long document opens, and grows until all of it is there', async ({ page }) => {
  const sentence = 'The old clock in the middle of the town had stopped many years ago, and nobody knew why. '
  // As few as make a second step: each is read aloud, which takes a busy machine ten seconds.
  const text = Array(4).fill(sentence.repeat(15).trim()).join('\n')
  await page.goto('/articles')
  await button(page, 'New article').click()
  // Starts listening before the click that opens the chooser, because the event could otherwise be
  // over before anyone waits for it. The promise is awaited further down.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Document' }).click()
  // The name and the type say PDF, while the content is the plain text from above.
  await (await chooser).setFiles({ name: 'Guide.pdf', mimeType: 'application/pdf', buffer: Buffer.from(text) })
  await expect(page.getByText('Total 4 articles, 3 generated')).toBeVisible()
  await button(page, 'Continue generating (3/4)').click()
  await expect(rows(page)).toHaveCount(4)
  await expect(page.getByText('Created from Guide.pdf, all generated')).toBeVisible()
  await expect(page.getByRole('button', { name: /^Continue generating/ })).toHaveCount(0)
  await checkAccessibility(page)
})

test('a library of the plaza is collected, shows on another phone, and plays through', async ({
  page,
  secondPage,
  context,
}) => {
  // Set on the context and before any page opens, so that the wrapper is there when the app first
  // plays something.
  await context.addInitScript(() => {
    const { play } = HTMLVideoElement.prototype
    // Remembers the element that plays, so that `endSoon` can reach it without searching the page.
    // It is a plain function because it needs `this`, and it returns the promise of the real
    // `play`.
    HTMLVideoElement.prototype.play = function () {
      Object.assign(window, { media: this })
      return play.call(this)
    }
  })
  const library = [...publishedLibraries.values()].find(({ name }) => name === 'On the Road')
  await page.goto('/learning-library?initialTab=2')
  await expect(rows(page).nth(5)).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: /^On the Road/ }).click()
  await button(page, 'Favorite').click()
  await expect(button(page, 'Unfavorite')).toBeVisible()
  await checkAccessibility(page)
  // The second browser must show the favorite without having set it, so it has to come from the
  // server. The full address is built from that of the first page.
  await secondPage.goto(`${new URL(page.url()).origin}/learning-library?initialTab=1`)
  const favorites = secondPage.getByRole('tabpanel', { name: 'My Favorites' })
  await expect(favorites.getByRole('button', { name: /^On the Road/ })).toBeVisible()

  // The expected number comes from the data that the backend publishes, so the test need not
  // change when the library does.
  await expect(rows(page)).toHaveCount(library?.articleIds.length ?? 0)
  await page.getByRole('button', { name: /^Waiting for the Bus/ }).click()
  // Nobody waits for the whole recording: it jumps to half a second before the end, from 0 to 59.5
  // in one of 60 seconds. While there is no element, no known length or no playing, it returns
  // false and the poll tries again.
  const endSoon = () =>
    page.evaluate(() => {
      const { media } = window as { media?: HTMLVideoElement }
      if (!media?.duration || media.paused) return false
      media.currentTime = media.duration - 0.5
      return true
    })
  await expect(button(page, 'Pause')).toBeVisible()
  // The player is left while it plays. The sound has to go on, and the next article must start
  // from outside the player's page.
  await page.goBack()
  await expect(page.locator('[data-leaving]')).toHaveCount(0) // until then, its own page decides how it goes on
  await expect(button(page, 'Unfavorite')).toBeVisible()
  await expect.poll(endSoon).toBe(true)
  // Reads the title that the page reports to the system. It must change to the article that
  // follows Waiting for the Bus in this library.
  await expect.poll(() => page.evaluate(() => navigator.mediaSession.metadata?.title)).toBe('The Wrong Train')
})

test('a library at home counts one article less once that is deleted', async ({ page, backend }) => {
  const token = await signInLearner(backend)
  const make = async (path: string, json: object) =>
    (await ask(backend, 'POST', path, { json, token })).result as { id: string }
  const album = await make('/v1/learn/album/create', { name: 'Letters', description: 'Mine' })
  const { id } = await make('/v3/learn/article/create', { text: 'Letter one' })
  // The article is in the library and in the learner's own list, so deleting it there must also
  // change the count of the library.
  await make('/v2/learn/album/articles/add', { albumId: album.id, articleIds: [id] })

  await page.goto('/home')
  await page.getByRole('tab', { name: 'My Learning Library' }).click()
  const library = page.getByRole('button', { name: /^Letters/ })
  await expect(library).toContainText('1 article')
  const row = page.getByRole('listitem').filter({ hasText: 'Letter one' })
  // Waits until the article is ready, so that its row no longer changes while it is swiped.
  await expect(row).not.toContainText('PROCESSING')
  // The swipe uncovers the Delete button of this row; the button is then looked up inside the row
  // to tell it from the one that confirms.
  await swipe(page, row)
  await row.getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'DELETE', exact: true }).press('Enter') // a tap so near would seem to be a double one
  // There is no reload here: the count has to follow the deletion on the open page.
  await expect(library).toContainText('0 articles')
})
