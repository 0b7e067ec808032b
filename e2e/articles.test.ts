/*
 * Plays a learner's work with articles in a browser: writing, correcting, importing a film or a
 * photo, searching, deleting, repairing, and opening one without a connection. Some tests make
 * their articles through the page, others post them straight to the backend with `write`. Requests
 * are held back or broken at chosen moments, so that the states between a click and its answer can
 * be checked. Such an obstacle has to be in place before the click that sends the request, and
 * calling the function it returns lets things go on.
 */
import type { Page } from '@playwright/test'
import { ask, signIn } from '../backend/ask'
import type { Backend } from '../backend/server'
import { checkAccessibility, expect, holdBack, swipe, test, turnApp } from './fixture'

/**
 * The title matches as a part of the text, in any case of letters: "Letter 2" finds the cards of
 * both "Letter 2" and "Letter 20". Use a count where more than one card can match, as an
 * expectation like toBeVisible fails on two.
 */
const card = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title })

async function openArticles(page: Page) {
  await page.goto('/articles')
  await expect(card(page, "Yesterday's Rice")).toBeVisible()
}

/** Articles of the learner whom all browsers of this test share. */
async function write(backend: Backend, texts: readonly string[]) {
  await backend.seed()
  const token = await signIn(backend)
  // Each request is awaited before the next is sent, so the articles are created in the order of
  // the texts.
  for (const text of texts) await ask(backend, 'POST', '/v3/learn/article/create', { json: { text }, token })
}

test('a text that a learner writes becomes an article to hear', async ({ page, backend }) => {
  await page.goto('/articles')
  await page.getByRole('button', { name: 'New article' }).click()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Write & Learn' }).click()
  await checkAccessibility(page)
  // Eight equal sentences in the middle keep the marked line on the same words for a while, which
  // gives the later check for "Nobody saw it." time to find it.
  await page.getByRole('textbox').fill(`The old clock stopped. ${'Nobody saw it. '.repeat(8)}\nWhy did it stop?`)
  await page.getByRole('button', { name: 'English Level' }).click()
  await page.getByRole('button', { name: /^B1/ }).click()
  // Held back from before the article exists; otherwise it could be ready before PROCESSING is
  // ever seen.
  const tellThatItIsReady = await holdBack(page, '**/v4/learn/article/info?*')
  await page.getByRole('button', { name: 'Create article' }).click()

  const article = card(page, 'The old clock stopped')
  await expect(article).toContainText('PROCESSING')
  // Without force, Playwright would wait for the button to become enabled. The heading on the next
  // line shows that the click led nowhere.
  await article.getByRole('button').first().click({ force: true }) // though it says that it does nothing yet
  await expect(page.getByRole('heading', { name: 'All articles' })).toBeVisible()
  tellThatItIsReady()
  await expect(article).not.toContainText('PROCESSING')
  // If no such request had come, the value would be undefined and the match would fail, so this
  // also proves that the article was sent.
  expect(backend.received('POST /v3/learn/article/create')[0]?.body).toMatchObject({ vocabularyLevel: 'B1' })
  await article.getByRole('button').first().click()
  await expect(page.getByText('Why did it stop?')).toBeVisible()
  await expect(page.locator('li[aria-current="true"]')).toContainText('Nobody saw it.')
  await checkAccessibility(page)
})

test('mistakes are corrected in sight of the learner, who can take any of it back', async ({ page }) => {
  await openArticles(page)
  await page.getByRole('button', { name: 'New article' }).click()
  await page.getByRole('button', { name: 'Write & Learn' }).click()
  const text = page.getByRole('textbox')
  await text.fill('Yesterday I go home. I want eat cake.')
  await page.getByRole('button', { name: 'Correct mistakes' }).click()
  await expect(text).toHaveValue('Yesterday I went home. I want to eat cake.')
  await expect(page.getByText('Only some kinds of mistakes are found.')).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: 'I go' })).toContainText('I went')
  await checkAccessibility(page)

  // The added "And tea." shows that taking a correction back changes its own words in the present
  // text and doesn't bring an older text back.
  await text.fill('Yesterday I went home. I want to eat cake. And tea.')
  // The later correction is undone first, then the earlier one, so neither depends on the order in
  // which they were made.
  await page.getByRole('button', { name: 'Undo: want to eat' }).click()
  await expect(text).toHaveValue('Yesterday I went home. I want eat cake. And tea.')
  await page.getByRole('button', { name: 'Undo: I went' }).click()
  await expect(text).toHaveValue('Yesterday I go home. I want eat cake. And tea.')
})

test('a pasted text that is too long for an article becomes a library, to its end', async ({ page }) => {
  await openArticles(page)
  await page.getByRole('button', { name: 'New article' }).click()
  await page.getByRole('button', { name: 'Write & Learn' }).click()
  // 400 times 47 characters make 18,800, before the title and the last line are added. The first
  // line of the pasted text is expected as the library's heading.
  const story = `${'The wind came from the north and nobody slept. '.repeat(400)}\nIt was over.`
  await page.getByRole('textbox').fill(`Seven Quiet Candles\n${story}`)
  await expect(page.getByText('becomes a library')).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Create Learning Library' }).click()
  await expect(page.getByRole('heading', { name: 'Seven Quiet Candles' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'All articles' })).toBeVisible()
})

test('who leaves while an article is being created finds it in the list', async ({ page }) => {
  await openArticles(page)
  await page.getByRole('button', { name: 'New article' }).click()
  await page.getByRole('button', { name: 'Write & Learn' }).click()
  await page.getByRole('textbox').fill('The old clock stopped.')
  // The request stays unanswered until the dialog is closed, so the article surely arrives after
  // the learner has left.
  const letGo = await holdBack(page, '**/v3/learn/article/create')
  await page.getByRole('button', { name: 'Create article' }).click()
  await page.getByRole('button', { name: 'Close' }).click()
  letGo()
  await expect(card(page, 'The old clock stopped')).toBeVisible()
})

test('many articles can be searched and filtered, and a deleted one stays away', async ({ page, backend }) => {
  await write(
    backend,
    Array.from({ length: 20 }, (_, index) => `Letter ${index + 1}`),
  )
  await page.goto('/articles')
  await page.getByRole('button', { name: 'Search' }).click()
  await page.getByRole('searchbox').fill('Letter 17')
  // No card may be left for "Letter 2" or "Letter 20". This waits until the filter has worked,
  // whereas "Letter 17" was in the list before the search too.
  await expect(card(page, 'Letter 2')).toHaveCount(0)
  await expect(card(page, 'Letter 17')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).click()
  // Two cards match here, so their number is checked instead of their visibility.
  await expect(card(page, 'Letter 2')).not.toHaveCount(0)

  await swipe(page, card(page, 'Letter 20'))
  await card(page, 'Letter 20').getByRole('button', { name: 'Delete' }).click()
  // The wait starts before the click that confirms, as a quick answer would otherwise be missed.
  const isDeleted = page.waitForResponse('**/v3/learn/article/delete?*')
  // Names match in any case of letters unless exact is set, so "DELETE" would also find a button
  // called "Delete".
  await page.getByRole('button', { name: 'DELETE', exact: true }).click()
  await expect(card(page, 'Letter 20')).toHaveCount(0)
  // The card can vanish before the backend has answered, and a reload at that moment could cut the
  // request off.
  await isDeleted
  await page.reload()
  // Letter 19 has to be there first: a list that is still loading has no Letter 20 either, and the
  // next line would pass too early.
  await expect(card(page, 'Letter 19')).toBeVisible()
  await expect(card(page, 'Letter 20')).toHaveCount(0)

  const filter = page.getByRole('button', { name: 'Filter' })
  await filter.click()
  await page.getByRole('button', { name: 'Shared' }).click()
  // The articles were in the list a moment ago, so it is the filter that empties it, and the
  // button has to show by its colour that it is on.
  await expect(page.getByText('No Record')).toBeVisible()
  await expect(filter).toHaveCSS('color', 'rgb(255, 179, 0)')
  await checkAccessibility(page)
})

test('a film that is imported in a tunnel gets ready after it, as one article', async ({ page, context, backend }) => {
  await openArticles(page)
  const leaveTunnel = backend.behave('/upload/*', { breakAfter: 0 })
  await page.getByRole('button', { name: 'New article' }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Audio or video' }).click()
  // One subtitle, shown from 0.5 to 2 seconds. It has the same name as the film apart from the
  // ending, and the two together must give one card.
  const subtitles = '1\n00:00:00,500 --> 00:00:02,000\nThe old clock stopped.\n'
  await (await chooser).setFiles([
    { name: 'My clock.mp4', mimeType: 'video/mp4', buffer: Buffer.alloc(5000, 'film') },
    { name: 'My clock.srt', mimeType: 'application/x-subrip', buffer: Buffer.from(subtitles) },
  ])
  await expect(card(page, 'My clock')).toContainText('UPLOADING')
  // The upload hasn't got through yet, so the card can only come back if the app remembers the
  // unfinished import across a reload.
  await page.reload()
  await expect(card(page, 'My clock')).toContainText('UPLOADING')
  leaveTunnel()
  await turnApp(page, 'hidden')
  await turnApp(page, 'visible') // the learner looks whether it has arrived
  await expect(card(page, 'My clock')).not.toContainText(/UPLOADING|PROCESSING/)
  // Trying again must not make a second article. That is checked in the list, in the list after a
  // reload, and by the number of requests that create one.
  await expect(card(page, 'My clock')).toHaveCount(1)
  await page.reload()
  await expect(card(page, 'My clock')).toHaveCount(1)
  expect(backend.received('POST /v1/learn/article/createByUrl')).toHaveLength(1)
  await context.close()
})

test('a photo of a page that lies on its side, and askew, becomes an article, without the Chinese below its English', async ({
  page,
  context,
}) => {
  const book = await context.newPage()
  const text = 'In the middle of the town there was an old clock. One night I saw it stop.'
  const chinese = '城里有一座旧钟。有一天夜里，我看见它停了。'
  // 96 degrees are a quarter turn, which lays the page on its side, and 6 more, which set it
  // askew.
  await book.setContent(`<p style="margin: 450px 60px; rotate: 96deg; font: 50px Georgia">${text}<br>${chinese}</p>`)
  const photo = { name: 'page.png', mimeType: 'image/png', buffer: await book.screenshot() }
  await book.close()

  await openArticles(page)
  await page.getByRole('button', { name: 'New article' }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Photo of a text' }).click()
  await (await chooser).setFiles(photo)
  const article = card(page, 'the middle of the town')
  await expect(article).toBeVisible()
  await expect(article).not.toContainText(/FAILED|PROCESSING/)
  await article.getByRole('button').first().click()
  // A list of texts must match the elements in number and order, so a third sentence, such as one
  // in Chinese, would fail the test.
  await expect(page.locator('[data-sentence]')).toHaveText([
    'In the middle of the town there was an old clock.',
    'One night I saw it stop.',
  ])
})

test('an article that fails says why, and is made once the cause is gone', async ({ page, backend }) => {
  await write(backend, ['老钟停了。'])
  await page.goto('/articles')
  const article = card(page, '老钟停了')
  await expect(article).toContainText('FAILED')
  await expect(article).toContainText('There is no English text in it.')
  // The edit page is opened by its address, which needs the id that the backend gave to the
  // article.
  await page.goto(`/editArticle?id=${encodeURIComponent(await idOf(backend, '老钟停了。'))}`)
  await page.getByRole('textbox').fill('The old clock stopped.')
  await page.getByRole('button', { name: 'Close' }).click()
  // CANCEL has to keep the learner on the page with the new text, or there would be nothing left
  // to save in the next step.
  await page.getByRole('dialog', { name: 'Your changes aren’t saved yet.' }).getByText('CANCEL').click()
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(card(page, 'The old clock stopped')).not.toContainText(/FAILED|PROCESSING/)
})

async function idOf(backend: Backend, content: string): Promise<string> {
  const answer = await ask(backend, 'GET', '/v4/learn/article/list', { token: await signIn(backend) })
  const { records } = answer.result as { records: { id: string; content: string }[] }
  // The whole content is compared, not a part of it. Without a match the result is an empty string
  // and no error is thrown here.
  return records.find((article) => article.content === content)?.id ?? ''
}

test('without a connection, the list is as it was and an article opens', async ({ page, backend }) => {
  await openArticles(page)
  const titles = await page.getByRole('listitem').allInnerTexts()
  // The words that were looked up lie in the same file: once they are read, the articles are written.
  await page.getByRole('button', { name: 'Back' }).click()
  await page.getByRole('button', { name: 'Search words' }).click()
  await expect(page.getByText('No search history')).toBeVisible()
  // Just the data and the files of the articles are cut off. The page itself still loads, so what
  // it shows of them must have been kept from the first visit.
  backend.behave('/v4/learn/*', { breakAfter: 0 })
  backend.behave('/assets-host/articles/*', { breakAfter: 0 })
  await page.goto('/articles')
  await expect(card(page, "Yesterday's Rice")).toBeVisible()
  await expect.poll(() => page.getByRole('listitem').allInnerTexts()).toEqual(titles)
  await card(page, "Yesterday's Rice").getByRole('button').first().click()
  await expect(page.getByText('Is there some cold rice from yesterday in your fridge?')).toBeVisible()
})

test('the search finds articles, and remembers those that were opened', async ({ page, backend }) => {
  await write(backend, ['The old clock stopped.'])
  await page.goto('/search')
  await page.getByRole('tab', { name: 'Articles' }).click()
  await expect(page.getByText('No learning records')).toBeVisible()
  // The words are found although "stop" is just the beginning of "stopped".
  await page.getByRole('searchbox').fill('clock stop')
  await card(page, 'The old clock stopped').getByRole('button').first().click()
  await expect(page.getByRole('heading', { name: 'The old clock stopped' })).toBeVisible()
  await page.goBack()
  await page.getByRole('searchbox').fill('')
  await expect(page.getByText('Learning Records')).toBeVisible()
  await expect(page.getByRole('button', { name: 'The old clock stopped' })).toBeVisible()
  // Created while the search page is open. The same words are then searched again, so an answer
  // kept from the first search would lack the new article.
  await write(backend, ['The new clock stopped.'])
  await page.getByRole('searchbox').fill('clock stop')
  await expect(card(page, 'The new clock stopped')).toBeVisible()
})
