/*
 * Checks how the app starts and stays usable: its language, its colours, its history, and what it
 * does when texts, code or configuration fail to arrive. Faults are set up before the page loads,
 * through the backend for its answers or through routes in the browser for scripts and styles.
 * Tests that repair a fault do so before they press Retry or let a held request go. Where errors
 * are expected, they are taken out of uncaughtErrors at the end.
 */
import { checkAccessibility, expect, holdBack, openAsDeveloper, test, turnApp } from './fixture'

test('the app opens in the language of the device and reports once', async ({ page, backend }) => {
  await page.goto('/')
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  await expect(page.locator('html')).toHaveAttribute('lang', 'en')
  await expect.poll(() => backend.received('/v1/app/recordAppStatus')).toHaveLength(1)
  expect(backend.received('/v1/app/recordAppStatus')[0]?.query).toEqual({ status: '1' })
  await expect.poll(() => backend.received('/v5/app/config')).toHaveLength(1)
  await expect.poll(() => backend.received('/v1/user/deviceLogin')).toHaveLength(1)
  await checkAccessibility(page)
})

test.describe('on an Arabic device', () => {
  test.use({ locale: 'ar' })
  test('the app runs from right to left, and its arrows lead there', { tag: '@oldest' }, async ({ page }) => {
    await page.goto('/home/mine')
    await expect(page.locator('html')).toHaveAttribute('dir', 'rtl')
    // Positions count from 0, so this is the second button of the page, and the arrow is the last
    // of its direct children.
    const arrow = page.getByRole('main').getByRole('button').nth(1).locator(':scope > :last-child')
    // A horizontal scale of -1 mirrors the arrow, while its height stays as it is.
    await expect(arrow).toHaveCSS('scale', '-1 1')
  })
})

test('dark mode stays after a reload, whatever the device shows', async ({ page }) => {
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'Interface Mode' }).click()
  // The device's own scheme is let go first, then the dark one is chosen.
  await page.getByRole('switch', { name: 'Follow System' }).click()
  await page.getByRole('button', { name: 'Dark Mode' }).click()
  const background = () => page.evaluate(() => getComputedStyle(document.documentElement).backgroundColor)
  await expect.poll(background).toBe('rgb(26, 27, 35)')
  await checkAccessibility(page)
  await page.reload()
  await expect(page.getByRole('button', { name: 'Dark Mode', pressed: true })).toBeVisible()
  expect(await background()).toBe('rgb(26, 27, 35)')
})

test('another language holds for open pages at once, in every tab and after a reload', async ({ page, context }) => {
  // Pages of one context share their storage. This tab is open before the language changes and is
  // not reloaded, so its new texts show that the change reached it.
  const otherTab = await context.newPage()
  await otherTab.goto('/home/mine')
  await expect(otherTab.getByRole('button', { name: 'Interface Mode' })).toBeVisible()
  await page.goto('/language')
  await page.getByRole('button', { name: 'English' }).first().click()
  await checkAccessibility(page)
  await page.getByRole('button', { name: '日本語' }).click()
  await expect(page.getByRole('heading', { name: 'アプリの言語' })).toBeVisible()
  await expect(otherTab.getByRole('button', { name: '表示モード' })).toBeVisible()
  await page.reload()
  await expect(page.getByRole('heading', { name: 'アプリの言語' })).toBeVisible()
})

test('a reload in the middle of a step back stays in the app', async ({ page }) => {
  await page.goto('/')
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  // Such a reload leaves an entry that counts one more below it than there is.
  await page.evaluate(() => history.replaceState({ depth: history.state.depth + 1 }, ''))
  await page.reload()
  await page.getByRole('button', { name: 'Search words' }).click()
  await expect(page.getByRole('searchbox')).toBeVisible()
  // The step back has to end at home. Trusting the raised depth would make the app count on an
  // entry that does not exist.
  await page.goBack()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
})

test('an unreadable configuration leaves the former one', async ({ page, backend }) => {
  const speechVersion = () =>
    page.evaluate(() => JSON.parse(localStorage.getItem('profile') ?? '{}').appConfigInfo?.serverConfig.ttsVersion)
  // Starts from the usual answer and replaces single fields. The fields in more come last, so they
  // win over the usual ones.
  const withSpeech = (ttsVersion: string, more = {}) =>
    backend.behave('/v5/app/config', {
      change: (usual) => ({ ...usual, serverConfig: { ...usual.serverConfig, ttsVersion, ...more } }),
    })
  withSpeech('7')
  await page.goto('/')
  await expect.poll(speechVersion).toBe('7')

  // The version changes along with the missing field. If the broken answer were taken over even in
  // part, 8 would be stored instead of 7.
  withSpeech('8', { audioUrl: undefined })
  await page.reload()
  // One request belongs to the first start and one to the reload. Looking at the stored version
  // any earlier would prove nothing.
  await expect.poll(() => backend.received('/v5/app/config')).toHaveLength(2)
  await openAsDeveloper(page, '/log')
  await expect(page.getByText('The answer of the API is unreadable')).toBeVisible()
  expect(await speechVersion()).toBe('7')
})

test('a start without its texts says so and can be tried again', async ({ page, backend }) => {
  const repair = backend.behave('/assets/l10n/*', { status: 503 })
  await page.goto('/')
  await expect(page.getByRole('heading', { name: 'Tavrino could not start' })).toBeVisible()
  await checkAccessibility(page)
  const deviceId = () => page.evaluate(() => localStorage.getItem('device_id')) // without it the learner's account is lost
  const before = await deviceId()
  await expect(page.getByRole('button', { name: 'Reset the app' })).toHaveCount(0) // it would help nothing and cost all
  repair()
  // Holding the texts back keeps the second attempt under way long enough to see that Retry is
  // disabled meanwhile.
  const arrive = await holdBack(page, /intl_en/)
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByRole('button', { name: 'Retry' })).toBeDisabled()
  arrive()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  expect(await deviceId()).toBe(before)
})

test.describe('on a Chinese device', () => {
  test.use({ locale: 'zh-CN' })
  // Each of the two tables gets lost once in its own test, so both the language of the device and
  // English are covered.
  for (const table of ['zh_CN', 'en'])
    test(`texts (${table}) that got lost on their way follow by themselves`, async ({ page, backend }) => {
      const address = `/assets/l10n/intl_${table}.json`
      backend.behave(address, { status: 503, times: 1 })
      await page.goto('/')
      await expect(page.getByRole('button', { name: '搜索单词' })).toBeVisible()
      // The first request is the refused one. The second comes without any action of the learner.
      await expect.poll(() => backend.received(address)).toHaveLength(2)
    })
})

test('a page that cannot be loaded stands alone, and the way back works', async ({ page, uncaughtErrors }) => {
  await page.route(/\/(pages-.*\.js|IconFont.*)$/, (route) => route.abort())
  await page.goto('/')
  await page.getByRole('button', { name: 'Mine' }).first().click()
  await expect(page.getByRole('heading', { name: 'This page could not be opened' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  // splice(0) empties the list while reading it, and the set folds repeated errors into one.
  expect([...new Set(uncaughtErrors.splice(0))]).toEqual([expect.stringContaining('/pages-')])
})

test('a page that breaks as it closes leaves no empty screen, and blames no connection', async ({
  page,
  uncaughtErrors,
}) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Search words' }).click()
  // The focus matters for the next step, which finds the view by starting from the focused
  // element.
  await expect(page.getByRole('searchbox')).toBeFocused()
  await page.evaluate(() => {
    const view = document.activeElement?.closest<HTMLElement>('[data-kind]')
    // Browsers' own translators take away what the app drew, too.
    view?.addEventListener('animationend', ({ target }) => {
      // animationend bubbles, so animations of inner elements arrive here as well. The view is
      // removed only when its own animation ends while it is marked as leaving.
      if (target === view && 'leaving' in view.dataset) view.remove()
    })
  })
  await page.goBack()
  await expect(page.getByRole('alert')).toContainText('This is a fault of the app')
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  // The app then tries to remove an element that is already gone, and this is the error it causes.
  expect(uncaughtErrors.splice(0)).toEqual([expect.stringContaining('removeChild')])
})

test('the server is told when the learner leaves and comes back', async ({ page, backend }) => {
  await page.goto('/')
  // Status 1 stands for a visible app and 2 for a hidden one. Comparing the whole list checks the
  // order and rules out extra reports.
  const statuses = () => backend.received('/v1/app/recordAppStatus').map(({ query }) => query.status)
  await expect.poll(statuses).toEqual(['1'])
  await turnApp(page, 'hidden')
  await expect.poll(statuses).toEqual(['1', '2'])
  await turnApp(page, 'visible')
  await expect.poll(statuses).toEqual(['1', '2', '1'])
})

test.describe('on a dark device', () => {
  test.use({ colorScheme: 'dark' })
  test('the app is dark until the learner chooses otherwise', async ({ page }) => {
    await page.goto('/settings/interface-mode')
    const background = () => page.evaluate(() => getComputedStyle(document.documentElement).backgroundColor)
    // Read once, without polling, so the page has to be dark as soon as it has loaded.
    expect(await background()).toBe('rgb(26, 27, 35)')
    await page.emulateMedia({ colorScheme: 'light' })
    await expect.poll(background).toBe('rgb(245, 246, 250)')
    // The device is dark again before the switch is turned off, so the light background that
    // follows can no longer come from the device.
    await page.emulateMedia({ colorScheme: 'dark' })
    await page.getByRole('switch', { name: 'Follow System' }).click()
    await expect.poll(background).toBe('rgb(245, 246, 250)')
  })
})

test('the logo is there before the app, and every page with the second one', async ({ page }) => {
  const arrive = await holdBack(page, /\.(js|css)$/)
  // The load event would wait for the scripts and styles that are held back, so the test goes on
  // once the answer has begun.
  await page.goto('/home/mine', { waitUntil: 'commit' })
  await expect(page.getByRole('img', { name: 'Tavrino' })).toBeVisible()
  arrive()
  await expect(page.getByRole('button', { name: 'Pronunciation' })).toBeVisible()
  const areIconsThere = () => [...document.fonts].every(({ status }) => status === 'loaded')
  await expect.poll(() => page.evaluate(areIconsThere)).toBe(true)
  // From here on no code can be fetched. The page opens only if its code arrived before it was
  // needed.
  await page.context().setOffline(true)
  await page.getByRole('button', { name: 'Pronunciation' }).click()
  await expect(page.getByRole('heading', { name: 'Voice Settings' })).toBeVisible()
})

test('pages open although their code got lost right after the first start', async ({ page, uncaughtErrors }) => {
  let isLost = true
  // The route asks isLost at every request, so changing the variable later is enough to let the
  // files through.
  await page.route(/\/assets\/(pages|dist)-/, (route) => (isLost ? route.abort() : route.continue()))
  await page.goto('/')
  await expect(page.getByText('Failed to load')).toBeVisible() // in the place of the articles
  isLost = false
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByRole('button', { name: 'All Articles' })).toBeVisible()
  await page.getByRole('button', { name: 'Search words' }).click()
  await expect(page.getByRole('searchbox')).toBeVisible()
  uncaughtErrors.splice(0)
})

test('home looks the same whichever of its style sheets comes first', async ({ page }) => {
  // Forces one order of arrival: the sheet of the pages waits until the one of the articles is
  // there.
  const letGo = await holdBack(page, /assets\/pages-.*\.css/)
  const later = page.waitForResponse(/assets\/articles-.*\.css/)
  await page.goto('/home')
  await later
  letGo()
  const button = page.getByRole('button', { name: 'All libraries' })
  // The right edge is the left one plus the width. A button without a box counts as 0, so the poll
  // simply goes on.
  const end = async () => {
    const { x = 0, width = 0 } = (await button.boundingBox()) ?? {}
    return x + width
  }
  await expect.poll(end, 'It stands at the end of its line.').toBe(387)
})

test('home offers to try again when the network connects and brings no code', async ({ page, uncaughtErrors }) => {
  let isSilent = true
  await page.clock.install()
  // A route that is neither continued nor aborted leaves its request open, which is neither an
  // answer nor an error. Requests caught this way stay open even after isSilent changes.
  await page.route(/\/assets\/(pages|dist)-/, (route) => (isSilent ? undefined : route.continue()))
  await page.goto('/', { waitUntil: 'commit' })
  await expect(page.getByRole('button', { name: 'Search words' })).toBeVisible()
  isSilent = false
  const retry = page.getByRole('button', { name: 'Retry' })
  // Timers run on by ten seconds per round until the app gives up waiting and offers Retry. The
  // short timeout keeps a round without the button from using up the time of the test.
  await expect(async () => {
    await page.clock.runFor(10_000)
    await expect(retry).toBeVisible({ timeout: 500 })
  }).toPass()
  await retry.click()
  await expect(page.getByRole('button', { name: 'All Articles' })).toBeVisible()
  uncaughtErrors.splice(0)
})
