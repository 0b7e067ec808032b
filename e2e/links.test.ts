import type { Page } from '@playwright/test'
import { published } from '../backend/articles/published'
import { publishedLibraries } from '../backend/libraries/published'
import { utf8Encode } from '../src/base/encoding'
import { checkAccessibility, expect, holdBack, openAsDeveloper, test } from './fixture'

/**
 * The top-level domain `.test` is reserved and belongs to no real host, so a test that opens this
 * address must register a route for it first.
 */
const foreign = 'https://foreign.test/start'

/** A page of another host that knows how to talk with the app. */
const foreignPage = (body: string) => `<!doctype html><title>Foreign page</title><script>
  const ask = (method, argument) => new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = ({ data }) => resolve(data)
    parent.postMessage({ method, argument, key: new URLSearchParams(location.search).get('bridge') ?? '' }, '*', [port2])
  })
</script>${body}`

/**
 * `goto` waits for the app's own document, not for content in the iframe that the app adds, so
 * callers go on with expectations that retry.
 */
const openWebPage = (page: Page, address: string) => page.goto(`/web?url=${utf8Encode(address)}`)

test('a link opens "About", whose privacy policy shows inside the app, hides the title and closes itself', async ({
  page,
  backend,
}) => {
  await page.goto('/?link=tavrino://about')
  await page.getByRole('button', { name: 'Privacy Policy' }).click()
  const title = page.getByRole('heading', { name: 'Privacy Policy', level: 1 })
  await expect(title).toBeVisible()
  const frame = page.frameLocator('iframe')
  await expect(frame.getByRole('heading', { name: 'What is sent to the server' })).toBeVisible()
  // Checked before the language is switched below, while the first request still tells the
  // defaults. Without any request the optional chaining yields undefined and the match fails.
  expect(backend.received('/assets-host/privacy.html')[0]?.query).toMatchObject({ theme: 'light', lang: 'en' })
  await checkAccessibility(page)

  await frame.getByRole('button', { name: '简体中文' }).click()
  await expect(frame.getByRole('heading', { name: '发送到服务器的内容' })).toBeVisible()
  // Evaluating on the frame's `body` runs the function in the iframe's window, where `tavrino` is
  // defined. Method and argument travel as one tuple because `evaluate` passes on a single value,
  // after the element itself.
  const call = (method: string, argument: unknown) =>
    frame.locator('body').evaluate(
      (_, [method, argument]) => {
        const { tavrino } = window as unknown as { tavrino: { call(...call: unknown[]): Promise<unknown> } }
        return tavrino.call(method, argument)
      },
      [method, argument] as const,
    )
  expect(await call('login', null)).toMatchObject({ code: 200, result: { user: {} } })
  expect(await call('setToolbarVisible', false)).toEqual({ success: true })
  await expect(title).toBeHidden()
  // Not awaited, because the evaluation may reject when its frame is removed. The empty catch
  // keeps that from becoming an unhandled rejection.
  void call('closePage', null).catch(() => {}) // the page goes with its answer
  await expect(page.getByRole('heading', { name: 'About' })).toBeVisible()
  await expect(page).toHaveURL(/\/about$/)
})

test('a link to a page that links may not open leads home', async ({ page }) => {
  await page.goto('/?link=tavrino://settings')
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  await expect(page).toHaveURL(/\/home$/)
})

test('a link to the articles opens them, with home below', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'All Articles' }).click()
  // Leaves the list narrowed to the user's own articles, of which there are none, so that the link
  // has an earlier choice to override.
  await page.getByRole('button', { name: 'Created' }).click()
  await expect(page.getByText('Create Your First Article')).toBeVisible()
  // This loads the app anew, so only a stored choice of "Created" could survive it. The list must
  // show the published articles all the same.
  await page.goto('/?link=tavrino://articles')
  await expect(page.getByRole('heading', { name: 'All articles', exact: true })).toBeVisible()
  // Several buttons may match this pattern, and an expectation on more than one element would
  // throw, hence `last()`.
  await expect(page.getByRole('button', { name: /^Yesterday's Rice/ }).last()).toBeVisible() // all of them
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
})

test('a link opens a library on a new phone whose account comes late', async ({ page, backend }) => {
  const [library] = publishedLibraries.values()
  const letIn = await holdBack(page, '**/v1/user/deviceLogin')
  await page.goto(`/?link=tavrino://album?id=${library?.id}`)
  // Proves that the library was asked for while the login was still held back. Letting the login
  // in earlier would remove the very order of events that this test is about.
  await expect.poll(() => backend.received('/v1/learn/album/info').length).toBeGreaterThan(0)
  letIn()
  await expect(page.getByRole('heading', { name: library?.name })).toBeVisible()
  await expect(page.getByRole('listitem')).toHaveCount(library?.articleIds.length ?? 0)
  await expect(page.getByRole('button', { name: 'Unfavorite' })).toBeVisible()
})

// Each row becomes a test of its own, named after its text, so the texts must differ: Playwright
// refuses duplicate titles in a file. The rows cover an unknown id behind a link, an unknown id in
// a plain address, and a page opened without the page that leads to it.
for (const [address, text] of [
  ['/?link=tavrino://album?id=gone', 'Learning library not found'],
  ['/article?id=gone', 'Article not found'],
  ['/glossary/word-list', 'This page could not be opened'], // which only other pages open
] as const)
  test(`"${text}" leads home`, async ({ page }) => {
    await page.goto(address)
    await expect(page.getByText(text)).toBeVisible()
    await page.getByRole('button', { name: 'Back to home' }).click()
    await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  })

test('a shared article opens once for two taps, with home below it alone', async ({ page, backend }) => {
  const [article] = published.values()
  await openAsDeveloper(page, '/dev/web')
  await page.getByRole('button', { name: '打开 H5 测试页' }).click()
  const link = page.frameLocator('iframe').getByRole('link', { name: 'tavrino://about' })
  // Reuses a link of the test page by changing its address. Both clicks happen in one task, so
  // nothing asynchronous can run between them, which real taps from the test could not guarantee.
  await link.evaluate((link: HTMLAnchorElement, id) => {
    link.href = `tavrino://article?shareid=${id}`
    link.click()
    link.click()
  }, article?.id)
  await expect(page.getByRole('heading', { name: article?.title })).toBeVisible()
  // A single step back must reach home. A second copy of the article, or the web page that held
  // the link, would show up here instead.
  await page.goBack()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // A new phone's account may come after the first question, which is then asked again.
  expect(backend.received('/v1/learn/share/info').filter(({ headers }) => headers.token)).toHaveLength(1)
})

test('a page of another host gets neither the token nor a file onto the phone, and the log names no secret', async ({
  page,
}) => {
  await page.route('https://foreign.test/**', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: foreignPage(`<output></output><script>
        Promise.all([ask('login'), ask('saveImageToAlbum', 'data:image/png;base64,AAAA')])
          .then((answers) => { document.querySelector('output').textContent = JSON.stringify(answers) })
      </script>`),
    }),
  )
  // Init scripts run in each frame, but only the top window has the app's storage, so the iframe
  // is left alone. A profile must already be stored when this runs, since `JSON.parse` throws on a
  // missing entry. Its other settings are kept.
  await page.addInitScript(() => {
    if (window !== window.parent) return
    const devModeProfile = { devModeEnable: true, showFloatingButton: true }
    localStorage.profile = JSON.stringify({ ...JSON.parse(localStorage.profile), devModeProfile })
  })
  await openWebPage(page, `${foreign}?token=abc`)
  // The two methods report a refusal in different shapes: `login` with a code and a message,
  // `saveImageToAlbum` with `success` and `error`. The order is that of the `Promise.all` in the
  // page.
  const refusals = [
    { code: 403, message: 'Not allowed' },
    { success: false, error: 'Not allowed' },
  ]
  // An `output` element has the role `status` by default, so this finds the place where the
  // foreign page writes its answers.
  await expect(page.frameLocator('iframe').getByRole('status')).toHaveText(JSON.stringify(refusals))
  await page.getByRole('button', { name: 'Log' }).click()
  await expect(page.getByText('JsApi login refused: https://foreign.test')).toBeVisible()
  // `getByText` also matches parts of a text, so the line above would pass with the whole address
  // in the log. This check comes after it because `toBeHidden` would succeed at once on a log that
  // isn't shown yet.
  await expect(page.getByText('token=abc')).toBeHidden()
})

test('a page of another host always shows whose it is, and links of the app open in it', async ({ page }) => {
  // The page tries to pass for something else in several ways: by its own `title`, by hiding the
  // toolbar, and by `showTitle` and `title` in its address. The heading has to name the host
  // regardless.
  const first = `<!doctype html><title>My bank</title><script src="/bridge.js"></script>
    <script>tavrino.call('setToolbarVisible', false)</script>
    <button onclick="alert('Your session has expired')">Ask</button>
    <button onclick="location.href = 'tavrino://about'">About</button>
    <button onclick="location.href = 'https://other.test/'">Next</button>
    <button onclick="location.replace('https://other.test/')">Instead</button>`
  // The star at the end is needed because the address is opened with a query.
  await page.route('https://foreign.test/start*', (route) => route.fulfill({ contentType: 'text/html', body: first }))
  // Serves the bridge script from the project's own files, so the foreign page calls the app
  // through the real one. The path is relative to the working directory of the test run.
  await page.route('https://foreign.test/bridge.js', (route) => route.fulfill({ path: 'public/assets/web/bridge.js' }))
  await page.route('https://other.test/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<h1>Arrived</h1>' }),
  )
  await openWebPage(page, `${foreign}?showTitle=false&title=Tavrino`)
  const title = page.getByRole('heading', { level: 1 })
  const frame = page.frameLocator('iframe')
  const goBack = () => page.getByRole('button', { name: 'Back' }).click()
  await frame.getByRole('button', { name: 'Ask' }).click()
  // The alert is a dialog within the app's document, named after the host that raised it. A native
  // alert would not be found by role.
  await expect(page.getByRole('dialog', { name: 'foreign.test' })).toContainText('Your session has expired')
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(title).toHaveText('foreign.test')
  await frame.getByRole('button', { name: 'About' }).click()
  const about = page.getByRole('heading', { name: 'About' })
  await expect(about).toBeVisible()
  await page.goBack()
  // The page "About" must be gone, not just covered, and the iframe below must still work, as the
  // next click goes into it without a reload.
  await expect(about).toHaveCount(0)
  await frame.getByRole('button', { name: 'Next' }).click()
  await expect(frame.getByRole('heading', { name: 'Arrived' })).toBeVisible()
  await expect(title).toHaveText('other.test')
  await goBack()
  await expect(title).toHaveText('foreign.test')
  // Unlike "Next", `location.replace` swaps the current history entry instead of adding one.
  await frame.getByRole('button', { name: 'Instead' }).click()
  await expect(frame.getByRole('heading', { name: 'Arrived' })).toBeVisible()
  await expect(title).toHaveText('foreign.test') // the browser doesn't tell where it is
  await expect(page.getByRole('button', { name: 'Open in browser' })).toBeVisible()
})

test('the way back stays whole after a web page has led on by itself', async ({ page }) => {
  // One handler plays both pages: `/start` contains "start" and gets the link, while `/next`
  // doesn't and gets the heading.
  await page.route('https://foreign.test/**', (route) =>
    route.fulfill({
      contentType: 'text/html',
      body: route.request().url().includes('start') ? '<a href="/next">Next</a>' : '<h1>Arrived</h1>',
    }),
  )
  await openWebPage(page, foreign)
  await page.frameLocator('iframe').getByRole('link', { name: 'Next' }).click()
  await expect(page.frameLocator('iframe').getByRole('heading', { name: 'Arrived' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Open in browser' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Back' }).click() // one page of the web, not all of them
  await expect(page.frameLocator('iframe').getByRole('link', { name: 'Next' })).toBeVisible()
  // Goes forward again so that "Close" has more than one web page to leave behind. It must reach
  // home in one go, although the test itself never opened home.
  await page.frameLocator('iframe').getByRole('link', { name: 'Next' }).click()
  await expect(page.frameLocator('iframe').getByRole('heading', { name: 'Arrived' })).toBeVisible()
  await page.getByRole('button', { name: 'Close' }).click()
  await expect(page).toHaveURL(/\/home$/)
})

test('a web page without a connection says so, and comes with the next try', async ({ page }) => {
  await page.route('https://foreign.test/**', (route) => route.abort())
  await openWebPage(page, foreign)
  await expect(page.getByText('Check your connection and try again.')).toBeVisible()
  // Playwright asks the route registered last first, so this one overrides the failing one without
  // removing it.
  await page.route('https://foreign.test/**', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<h1>Arrived</h1>' }),
  )
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.frameLocator('iframe').getByRole('heading', { name: 'Arrived' })).toBeVisible()
  // One step back is enough, so neither the failed try nor the retry may leave an extra entry in
  // the history.
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(page).toHaveURL(/\/home$/)
})

test('"Mine" leads to the ways to reach the makers, whose code can be saved', async ({ page, backend, shownTexts }) => {
  const group = { name: 'Study group', type: 'wechat', method: 'qr', qrUrl: '/icons/icon-192.png', order: 2 }
  // Adds the group to the usual answer and keeps the rest. It must be set before the page opens,
  // or the app could read the configuration without it.
  backend.behave('/v5/app/config', {
    change: (usual) => ({ ...usual, feedBack: [...(usual.feedBack as object[]), group] }),
  })
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'View available community and support channels' }).click()
  await expect(page.getByRole('img', { name: 'QR code of Study group' })).toBeVisible()
  await checkAccessibility(page)
  // Starts listening before the click, as a download that begins earlier would be missed.
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: 'Save' }).click()
  expect((await download).suggestedFilename()).toMatch(/^contact_qr_\d+\.png$/)
  await expect.poll(() => shownTexts).toContain('Picture has been successfully saved to the album.')
})

test('the test page for developers calls the app and links into it', async ({ page }) => {
  await openAsDeveloper(page, '/dev/web')
  await checkAccessibility(page)
  await page.getByRole('button', { name: '打开 H5 测试页' }).click()
  const frame = page.frameLocator('iframe')
  await frame.getByRole('button', { name: 'testAsyn' }).click()
  // The inner quotes belong to the expected text.
  await expect(frame.getByRole('status')).toHaveText('"abc [ asyn call]"')
  await frame.getByRole('link', { name: 'tavrino://about' }).click()
  await expect(page.getByRole('heading', { name: 'About' })).toBeVisible()
})
