/*
 * Checks how the app gets an account for the device and what happens when the session behind it
 * ends. The backend is told to refuse certain calls, either a number of times or until the
 * returned function is called. Success is then read from the stored profile, the count of sign-ins
 * or what the page shows.
 */
import type { Page } from '@playwright/test'
import { expect, test, turnApp } from './fixture'

/**
 * A missing profile is read as an empty object, so before the first sign-in this gives false and
 * does not throw.
 */
const hasAccount = (page: Page) =>
  page.evaluate(() => Boolean(JSON.parse(localStorage.getItem('profile') ?? '{}').user?.id))

test('an expired session is said once and gives way to a new one of the device', async ({
  page,
  backend,
  shownTexts,
}) => {
  // The same two leave at the start, perhaps before there is an account.
  const started = ['/v1/app/recordAppStatus', '/v5/app/config'].map((path) =>
    page.waitForResponse((response) => response.url().includes(path)),
  )
  // The waits above are set up before this, or quick answers could be missed. Both must be over
  // before the refusals are set, which would otherwise hit the calls of the start.
  await page.goto('/')
  await Promise.all(started)
  await expect.poll(() => hasAccount(page)).toBe(true)
  // Counted before the session expires. Two calls are refused, yet a single further sign-in is
  // expected.
  const signIns = backend.received('/v1/user/deviceLogin').length
  backend.behave('/v1/app/recordAppStatus', { code: 401, times: 1 })
  backend.behave('/v5/app/config', { code: 401, times: 1 })
  await turnApp(page, 'visible')
  await expect.poll(() => shownTexts).toContain('Your session has expired. Please log in again.')
  await expect.poll(() => backend.received('/v1/user/deviceLogin')).toHaveLength(signIns + 1)
})

test('a first start at a bad moment ends with an account, and a lost script is no error', async ({ page, backend }) => {
  backend.behave('/v1/user/deviceLogin', { status: 503, times: 1 })
  await page.route(/\/assets\/coach-.*\.js/, (route) => route.abort()) // it sends the messages that wait
  await page.goto('/home/glossary')
  await expect(page.getByRole('heading', { name: 'No Words Yet' })).toBeVisible()
})

test('a device that got no account at its first start gets it with the next network', async ({ page, backend }) => {
  const repair = backend.behave('/v1/user/deviceLogin', { status: 403 })
  // The clock has to be replaced before the page loads, so that the app's timers follow
  // fastForward.
  await page.clock.install()
  await page.goto('/')
  await expect.poll(() => backend.received('/v1/user/deviceLogin')).not.toHaveLength(0)
  repair()
  for (const change of ['offline', 'online']) {
    // The promise is wrapped in an object because a bare one would be awaited right here, and the
    // event comes only after setOffline below.
    const told = await page.evaluateHandle((type) => {
      const event = new Promise((resolve) => window.addEventListener(type, resolve, { once: true }))
      return { event }
    }, change)
    await page.context().setOffline(change === 'offline')
    await told.evaluate(async ({ event }) => void (await event))
    await page.clock.fastForward(2000) // a change has to settle
  }
  await expect.poll(() => hasAccount(page)).toBe(true)
})

test('a session that expires in the middle of an exercise leaves the learner there', async ({
  page,
  backend,
  shownTexts,
}) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog'] } })
  await page.goto('/glossary/typing')
  await page.getByRole('button', { name: 'Tap to Start Practice' }).click()
  await expect(page.getByRole('img', { name: 'cat', exact: true })).toBeInViewport({ ratio: 1 })
  await page.keyboard.type('ca')
  backend.behave('/v1/app/recordAppStatus', { code: 401, times: 1 })
  await turnApp(page, 'visible')
  await expect.poll(() => shownTexts).toContain('Your session has expired. Please log in again.')
  // This letter completes "cat" only if the two typed before the session expired are still there.
  // The next picture proves it.
  await page.keyboard.type('t')
  await expect(page.getByRole('img', { name: 'dog', exact: true })).toBeInViewport({ ratio: 1 })
})
