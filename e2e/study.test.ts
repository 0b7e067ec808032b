/*
 * Checks how study time is counted, shown against a daily goal, and used for reminders. Tests seed
 * sessions built by minutes() and open the app with openOn(), which fixes the clock and the goal
 * first, so that "today" and the streak do not depend on the real date. Time spent learning is
 * made by moving this clock forward. The reminder tests replace the system's notifications with
 * lists that can be read back.
 */
import type { Page } from '@playwright/test'
import { ask, signIn } from '../backend/ask'
import { publishedLibraries } from '../backend/libraries/published'
import { checkAccessibility, expect, test } from './fixture'

/**
 * minutes(12, '2026-03-10') gives 720000 ms under the id "2026-03-10 book". Two sessions of one
 * day and one resource would share their id, so they need different resources.
 */
const minutes = (count: number, date: string, resourceId = 'book') => ({
  sessionId: `${date} ${resourceId}`,
  resourceType: 'word',
  resourceId,
  activityType: 'word_player',
  durationMs: count * 60_000,
  date,
})

/** The app on a day, with a daily goal. */
async function openOn(page: Page, address: string, time: string, goalMinutes: number) {
  await page.clock.install({ time })
  // This runs at every load of the page, not just the first. A goal changed in the app is
  // overwritten by the next goto or reload, so a test of such a change has to move on by the app's
  // own buttons.
  await page.addInitScript((goal) => localStorage.setItem('daily_study_goal_minutes', String(goal)), goalMinutes)
  await page.goto(address)
}

test('a day beyond its goal is praised, and a higher goal takes the praise back', async ({ page, backend }) => {
  await backend.seed({ study: [minutes(12, '2026-03-10')] })
  await openOn(page, '/home/mine', '2026-03-10T12:00:00Z', 5)
  const today = page.getByRole('button', { name: 'Today Study Time' })
  await expect(today).toContainText('12 minutes')
  await expect(today).toContainText('Extraordinary!')

  await today.click()
  await expect(page.getByRole('heading', { name: 'Today Data' })).toBeVisible()
  await expect(page.getByText('Goal Achieved')).toBeVisible()
  await expect(page.getByText('Total 12 min')).toBeVisible()
  await checkAccessibility(page)

  await page.getByRole('button', { name: 'Set Check-in Goal' }).click()
  const slider = page.getByRole('slider', { name: 'Daily Study Duration' })
  // Four steps lead from 5 to 30 minutes, which puts the 12 minutes studied below the goal.
  for (let step = 0; step < 4; step++) await slider.press('ArrowRight')
  await expect(page.getByRole('dialog')).toContainText('30 minutes')
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Close' }).click()
  await expect(page.getByText('Goal Achieved')).toBeHidden()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(today).toContainText('Study Goal 30 minutes')
})

test("today's articles lead to the libraries that they are from", async ({ page, backend }) => {
  const [road] = [...publishedLibraries.values()].filter(({ name }) => name === 'On the Road')
  // The session names the second article of the library, so the highlighted entry is not simply
  // the first of the list.
  const article = { ...minutes(4, '2026-03-10', road?.articleIds[1]), resourceType: 'article' }
  await backend.seed({ study: [article] })
  const form = { albumId: `${road?.id}` }
  // The library is collected for the learner in the browser, since signIn gets no other name here.
  await ask(backend, 'POST', '/v1/learn/album/favorite', { form, token: await signIn(backend) })
  await openOn(page, '/study/today', '2026-03-10T12:00:00Z', 5)
  const today = page.getByRole('listitem')
  await expect(today).toContainText('From “On the Road”')
  await checkAccessibility(page)

  // The title is read before the tap, because the list item is gone once the library opens.
  const title = `${await today.getByRole('heading').textContent()}`
  await today.click()
  await expect(page.getByRole('heading', { name: 'On the Road' })).toBeVisible()
  await expect(page.locator('[class*="highlighted"]')).toContainText(title)
})

test('the statistics tell days, months and the streak', async ({ page, backend }) => {
  // All three days reach the goal of 5 minutes, the last one exactly. Together they make 25 + 10 +
  // 5 = 40 minutes and 3 check-ins, 2 of them in March. The streak is 2, as the day before 9 March
  // is empty.
  const study = [minutes(25, '2026-03-10'), minutes(10, '2026-03-09'), minutes(5, '2026-02-28')]
  await backend.seed({ study })
  await openOn(page, '/home/mine', '2026-03-10T12:00:00Z', 5)
  await page.getByRole('button', { name: 'Total Study Time' }).click()
  await expect(page.getByText('2026-01 ~ 2026-03')).toBeVisible()
  const figure = (label: string) => page.locator('dl > div', { hasText: label })
  await expect(figure('Today Duration')).toContainText('25 minutes')
  await expect(figure('Cumulative Duration')).toContainText('40 minutes')
  await checkAccessibility(page)

  await page.getByRole('tab', { name: 'Check-in Calendar' }).click()
  await expect(figure('Monthly Check-in')).toContainText('2 days')
  await expect(figure('Total Check-in')).toContainText('3 days')
  await expect(figure('Streak Days')).toContainText('2 days')
  await checkAccessibility(page)
  await page.getByRole('button', { name: '2026-03-09, Check-in completed' }).click()
  const day = page.getByRole('dialog', { name: 'Study Time' })
  await expect(day).toContainText('2026-03-09')
  await expect(day).toContainText('10 minutes')
})

test('a page that a new phone opens before it has an account comes with that', async ({ page, backend }) => {
  const letIn = backend.behave('/v1/user/deviceLogin', { status: 503 })
  await page.goto('/study/today')
  await expect(page.getByText('Failed to load')).toBeVisible()
  // Nothing is pressed after this: the page has to fill itself once the account is there.
  letIn()
  await expect(page.getByText('No lessons played yet')).toBeVisible()
})

test('minutes studied without a network count as soon as there is one', async ({ page, context, backend }) => {
  await backend.seed({ books: { 'My Vocabulary': ['cat', 'dog'] } })
  const isReady = () => expect(page.getByText('Tap to Start Practice')).toBeVisible()
  // The time is in minutes and seconds, so "04:00" is four minutes. Leaving by the Back button
  // ends the exercise.
  const practise = async (time: string) => {
    await page.clock.fastForward(time)
    await page.getByRole('button', { name: 'Back' }).click()
  }
  await openOn(page, '/glossary/typing', '2026-03-10T12:00:00Z', 5)
  await isReady()
  // The exercise is loaded first, as the page itself could not be fetched without a network.
  await context.setOffline(true)
  await practise('04:00')

  await context.setOffline(false)
  await page.goto('/glossary/typing')
  await isReady()
  await practise('06:00')
  await page.goto('/home/mine')
  await page.getByRole('button', { name: 'Refresh' }).press('Enter')
  // Four minutes without a network and six with one make ten. If the first exercise were lost, 6
  // would be shown.
  await expect(page.getByRole('button', { name: 'Today Study Time' })).toContainText('10 minutes')
  await page.getByRole('button', { name: 'Today Study Time' }).click()
  await expect(page.getByRole('listitem').filter({ hasText: 'My Vocabulary' })).toContainText('10 min')
})

test.describe('a daily reminder', () => {
  /** Notes what the system would show. */
  const watchNotices = (page: Page, permission: NotificationPermission) =>
    page.addInitScript((permission) => {
      const notices: string[] = []
      class FakeNotification {
        static permission = permission
        static requestPermission = async () => permission
        constructor(title: string) {
          // The day of the month is noted with the title, so a test can tell on which day a notice
          // came.
          notices.push(`${title} (${new Date().getDate()})`)
        }
      }
      Object.assign(window, { notices, Notification: FakeNotification })
    }, permission)
  const notices = (page: Page) => page.evaluate(() => (window as unknown as { notices: string[] }).notices)
  const reminder = (page: Page) => page.getByRole('switch', { name: 'Daily Reminder' })

  test('comes at its time, but not on a day that has reached its goal', async ({ page, backend }) => {
    await backend.seed({ study: [minutes(12, '2026-03-10')] })
    await watchNotices(page, 'granted')
    await openOn(page, '/study/today', '2026-03-10T19:00:00+08:00', 5)
    await page.getByRole('button', { name: 'Set Check-in Goal' }).click()
    await reminder(page).click()
    const next = () => page.evaluate(async () => (await caches.match('/study_daily_reminder'))?.json())
    // It is 19:00 on the 10th, an hour before the reminder, but 12 minutes are beyond the goal of
    // 5. The next one is therefore due on the 11th.
    await expect.poll(next).toMatchObject({ due: Date.parse('2026-03-11T20:00+08:00') })
    // Moves to 21:00 on the 10th, past the time of the reminder. The next step leads to 20:30 on
    // the 11th, and the list may then hold a notice of the 11th alone.
    await page.clock.fastForward('02:00:00')
    await page.clock.fastForward('23:30:00')
    await expect.poll(() => notices(page)).toEqual(['Study Check-in Reminder (11)'])
  })

  test.describe('of an installed app', () => {
    test.use({ serviceWorkers: 'allow' })

    test('comes once when the phone wakes the closed app after its time', async ({ page, context, backend }) => {
      await page.goto('/')
      await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
      const [worker] = context.serviceWorkers()
      // Puts a recorder in the place of showNotification inside the worker. The list hangs on the
      // worker's global object, where a later evaluate can reach it.
      await worker?.evaluate(() => {
        const shown: string[] = []
        const { registration } = self as unknown as { registration: object }
        Object.assign(registration, { showNotification: async (title: string) => void shown.push(title) })
        Object.assign(self, { shown })
      })
      const shown = () => worker?.evaluate(() => (self as unknown as { shown: string[] }).shown)

      const devtools = await context.newCDPSession(page)
      // The listener is added before the domain is enabled, because the registrations are reported
      // right after that. The promise keeps the first id it gets for both calls of wake.
      const registrationId = new Promise<string>((found) =>
        devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) =>
          found(first?.registrationId ?? ''),
        ),
      )
      await devtools.send('ServiceWorker.enable')
      /** Leaves a reminder that is due, and lets the phone wake the app. */
      const wake = async (title: string) => {
        await page.evaluate(async (title) => {
          // The due time lies one second in the past, so the reminder counts as due when the
          // worker is woken.
          const reminder = { id: title, title, due: Date.now() - 1000 }
          await (await caches.open('reminders')).put(`/${title}`, Response.json(reminder))
        }, title)
        const event = { origin: backend.url, registrationId: await registrationId, tag: 'reminders' }
        await devtools.send('ServiceWorker.dispatchPeriodicSyncEvent', event)
      }
      await wake('Study')
      await expect.poll(shown).toEqual(['Study'])
      // A second wake must add its own title and nothing else. "Study" appearing again would show
      // that a delivered reminder is repeated.
      await wake('Words')
      await expect.poll(shown).toEqual(['Study', 'Words'])
    })
  })

  test('stays off without the permission to notify', async ({ page, shownTexts }) => {
    await watchNotices(page, 'denied')
    await page.goto('/study/today')
    await page.getByRole('button', { name: 'Set Check-in Goal' }).click()
    await reminder(page).click()
    await expect.poll(() => shownTexts).toContain('Notification permission denied')
    // Asking for permission ends in a refusal, so the switch must not stay on as if reminders
    // would come.
    await expect(reminder(page)).not.toBeChecked()
  })
})
