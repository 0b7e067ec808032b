/*
 * Follows shared links from both ends: another account creates and shares something through the
 * API, and the browser then opens the link as the receiver. share() does this for an article and
 * returns the link with its id, while the library test makes its own calls. Covered are a
 * password, a break in the connection, a deleted library and a receiver who starts the app for the
 * first time.
 */
import type { Page } from '@playwright/test'
import { published } from '../backend/articles/published'
import { ask, signIn } from '../backend/ask'
import type { Backend } from '../backend/server'
import { checkAccessibility, expect, test } from './fixture'

/**
 * The first line becomes the title of the article, which the tests look for as a heading.
 */
const text =
  'The Night Market\nEvery Friday, the street fills with light. Grandma Lin sells noodles. Nobody goes home hungry.'
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** Somebody else shares an article. */
async function share(backend: Backend, password?: string): Promise<{ id: string; link: string }> {
  // A name of its own gives the sharer a session apart from the learner in the browser.
  const token = await signIn(backend, 'somebody-else')
  const post = async (path: string, body: object) =>
    (await ask(backend, 'POST', path, { token, ...body })).result as { id: string; link: string }
  const { id: learnId } = await post('/v3/learn/article/create', { json: { text } })
  const readStatus = async () => {
    const { result } = await ask(backend, 'GET', `/v4/learn/article/info?id=${learnId}`, { token })
    return (result as { status: string }).status
  }
  // Creating an article returns before it is ready, so its status is asked for until it is DONE,
  // and only then is it shared.
  await expect.poll(readStatus).toBe('DONE')
  const record = await post('/v1/learn/share/create', { form: { learnId } })
  // Without a password argument the field stays undefined, and the link opens without asking.
  const settings = { id: record.id, password, expired: 7, isForward: true }
  await post('/v1/learn/share/update', { json: settings })
  return record
}

test('who has no password learns nothing; with it, the article opens, after a tunnel too', async ({
  page,
  backend,
  shownTexts,
}) => {
  const { link } = await share(backend, 'A1B2')
  // Fetched outside the browser, this is the bare answer of the server. Looking at the page alone
  // would miss words that are sent but not displayed.
  const shown = await (await fetch(link)).text()
  for (const secret of ['Night', 'Friday', 'A1B2']) expect(shown).not.toContain(secret)
  const follow = async () => {
    await page.goto(link)
    await page.getByRole('link', { name: 'Enter Password' }).click()
  }
  const tell = async (password: string) => {
    await expect(page.getByRole('dialog', { name: 'Enter Password' })).toBeVisible()
    await page.getByRole('textbox').fill(password)
    await button(page, 'Confirm').click()
  }
  await follow()
  await tell('ZZZZ')
  await expect.poll(() => shownTexts).toContain('Incorrect password')

  const leaveTunnel = backend.behave('/v1/learn/share/info', { breakAfter: 0 })
  // The link is opened afresh, so the wrong password from before plays no part.
  await follow()
  await expect(page.getByRole('dialog', { name: 'Check your connection' })).toBeVisible()
  // The connection is restored before Retry is pressed. The password is asked for only after that,
  // since the first request did not get through.
  leaveTunnel()
  await button(page, 'Retry').click()
  await tell('A1B2')
  await expect(page.getByRole('heading', { name: 'The Night Market' })).toBeVisible()
  await expect(page.getByText('Grandma Lin')).toBeVisible()
})

test('a library that somebody shares is collected, and can be let go when its author has deleted it', async ({
  page,
  backend,
}) => {
  const token = await signIn(backend, 'somebody-else')
  const json = { name: 'Quiet evenings', description: 'Short texts for the end of the day.' }
  const made = await ask(backend, 'POST', '/v1/learn/album/create', { token, json })
  const { id: albumId } = made.result as { id: string }
  // Destructuring the iterator takes the first key, so any published article will do.
  const [articleId] = published.keys()
  await ask(backend, 'POST', '/v1/learn/album/articles/add', { token, json: { albumId, articleId } })
  const shared = await ask(backend, 'POST', '/v1/learn/album/share/create', { token, form: { albumId } })
  await page.goto((shared.result as { link: string }).link)
  await page.getByRole('link', { name: 'Start learning' }).click()
  await expect(button(page, 'Unfavorite')).toBeVisible()

  await ask(backend, 'GET', `/v1/learn/album/delete?id=${albumId}`, { token })
  await page.goto('/home')
  // The collected library is still listed at home after its author has deleted it, which is what
  // lets the learner open it and let it go.
  await page.getByText('Quiet evenings').click()
  await expect(page.getByText('Learning library not found')).toBeVisible()
  await button(page, 'Unfavorite').click()
  await expect(page.getByText('Quiet evenings')).toBeHidden()
})

test.describe('without the app', () => {
  test.use({ isFirstRun: true, locale: 'zh-CN', dbLanguage: 'zh_CN' })

  test('a link shows what it leads to, also to chats, and opens it after the first questions', async ({
    page,
    backend,
  }) => {
    const { id, link } = await share(backend)
    await page.goto(link)
    await expect(page.getByRole('heading', { name: 'The Night Market' })).toBeVisible()
    await expect(page.getByText('Every Friday')).toBeVisible()
    await checkAccessibility(page)
    // Reads the Open Graph tags, from which chats build their preview of a link.
    const meta = (name: string) => page.locator(`meta[property="og:${name}"]`).getAttribute('content')
    expect(await meta('title')).toBe('The Night Market')
    expect(await meta('description')).toContain('Every Friday')
    const picture = await page.request.get((await meta('image')) ?? '')
    expect(picture.headers()['content-type']).toBe('image/png')

    await page.getByRole('link', { name: '开始学习' }).click()
    await expect(page.getByText('分享给你的内容')).toBeVisible()
    // The order is that of the first questions: each tap brings up the next one, and the same
    // label both opens and ends them.
    for (const name of ['开始使用', '简体中文', 'A2', '出国旅行', '开始使用'])
      await page.getByRole('button', { name }).click()
    await expect(page.getByText('Grandma Lin')).toBeVisible()
    const reports = () => backend.received('/v1/marketing/attributions').map(({ body }) => body)
    // The list must match in length too, so exactly one report is accepted, and its content is the
    // id of the share, not of the article.
    await expect.poll(reports).toMatchObject([{ source: 'share', medium: 'article', content: id }])
  })
})
