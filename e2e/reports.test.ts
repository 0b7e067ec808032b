/*
 * Checks what the app reports about itself: crashes, events and the moment it asks for a rating.
 * The backend records the requests, and eventsOf picks the properties of one kind of event out of
 * them. Reports can wait in the page until the learner leaves, so leaveForMoment is called inside
 * polls to have them sent. Tests that raise an error on purpose empty uncaughtErrors at their end.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server'
import { changeSettings } from './changeSettings'
import { checkAccessibility, expect, test, turnApp } from './fixture'
import { trackedEvents } from './trackedEvents'

/** The app sends what waits when the learner leaves, and loads what it lacks only for one who is there. */
async function leaveForMoment(page: Page) {
  // The order counts: the page must end up visible, or the rest of a test would run in a hidden
  // app.
  await turnApp(page, 'hidden')
  await turnApp(page, 'visible')
}

const eventsOf = (backend: Backend, name: string) =>
  trackedEvents(backend)
    .filter(({ event }) => event === name)
    .map(({ properties }) => properties)

const throwError = (page: Page) =>
  page.evaluate(() => {
    // Thrown from a timer, the error belongs to no caller and stays uncaught. Thrown directly, it
    // would only reject the evaluate call.
    setTimeout(() => {
      throw new RangeError('GET /a?token=abc failed')
    })
  })

test('an uncaught error is reported without its secrets', async ({ page, backend, uncaughtErrors }) => {
  await page.goto('/')
  await expect(page.getByRole('main').first()).toBeVisible()
  await throwError(page)
  await expect.poll(() => backend.received('POST /v1/app/crash-report')).toHaveLength(1)
  // Only the value of the token is replaced; the path and the rest of the message stay readable.
  expect(backend.received('POST /v1/app/crash-report')[0]?.body).toMatchObject({
    exception: { values: [{ type: 'RangeError', value: 'GET /a?token=[Filtered] failed' }] },
  })
  uncaughtErrors.splice(0)
})

test('services that the settings name get the reports through their own clients', async ({
  page,
  context,
  backend,
  uncaughtErrors,
}) => {
  backend.behave('POST /services/*', { status: 200 })
  // Only the first '//' is replaced, which puts the key in front of the host. The client turns the
  // path /services/77 into /services/api/77/envelope/, where the crashes are looked for below.
  await changeSettings(context, {
    TAVRINO_CRASH_REPORT_DSN: `${backend.url.replace('//', '//key@')}/services/77`,
    TAVRINO_ANALYTICS_URL: `${backend.url}/services/sensors`,
  })
  await page.goto('/word?word=apple')
  await expect(page.getByRole('button', { name: 'Favorite' }).first()).toBeVisible()
  await throwError(page)
  const crashes = () => backend.received('POST /services/api/77/envelope/').map(({ body }) => String(body))
  await expect.poll(() => crashes().join()).toContain('GET /a?token=[Filtered] failed')
  // Every round of the poll leaves and comes back, since the counts may be gathered only after an
  // earlier round.
  const afterLeaving = async () => {
    await leaveForMoment(page)
    return crashes().join()
  }
  await expect.poll(afterLeaving).toContain('"counts":{"moduleLoad":{') // of the word books
  await expect.poll(() => backend.received('/services/sensors')).not.toEqual([])
  // Once outside services are named, the app's own endpoints must get nothing.
  expect(backend.received('POST /v1/app/crash-report')).toEqual([])
  expect(backend.received('POST /v1/data/report')).toEqual([])
  uncaughtErrors.splice(0)
})

test('a streak of seven days is the moment to ask for a rating', async ({ page, context, backend }) => {
  await changeSettings(context, { TAVRINO_STORE_URL: 'https://store.test/tavrino' })
  // This runs at the start of each document. On about: pages storage can't be read, and before the
  // first sign-in there is no user, so it does nothing there. Later loads find the profile and set
  // the first visit three days back.
  await context.addInitScript(() => {
    if (location.protocol === 'about:') return
    const { user } = JSON.parse(localStorage.profile ?? '{}')
    if (user) localStorage[`app_rating_prompt_${user.id}_first_seen_at_ms`] = Date.now() - 3 * 24 * 60 * 60 * 1000
  })
  // The answer is built anew for each request, so changing this variable later changes what the
  // app is told.
  let currentCheckinStreak = 7
  backend.behave('/v1/study/stats', { change: (usual) => ({ ...usual, currentCheckinStreak }) })
  await page.goto('/')
  // The user must be stored before study() runs, because both study() and the init script take the
  // id from the profile.
  await expect.poll(() => page.evaluate(() => Boolean(JSON.parse(localStorage.profile).user?.id))).toBe(true)
  /** One that was on its way when the page ended comes again. */
  const countSessions = () =>
    new Set(backend.received('/v1/study/session').map(({ body }) => (body as { sessionId: string }).sessionId)).size
  // Puts a finished session into the app's offline queue and reloads. The number of sessions so
  // far serves as the id, 0 on an empty backend, so each call adds a new one and the count must
  // rise by exactly one.
  const study = async () => {
    const before = countSessions()
    await page.evaluate((before) => {
      const { user } = JSON.parse(localStorage.profile)
      const report = { resourceType: 'word', resourceId: 'a', activityType: 'learn', durationMs: 60_000 }
      const waiting = [{ ...report, sessionId: `${before}`, date: '2027-01-01', userId: user.id }]
      localStorage.study_session_offline_queue_v2 = JSON.stringify(waiting)
    }, before)
    await page.reload() // it is sent with the next start
    await expect.poll(countSessions).toBe(before + 1)
  }
  await study()
  const question = page.getByRole('dialog', { name: 'Enjoying Tavrino Pro?' })
  await expect(question).toContainText('A quick rating brings more learners on board.')
  await expect(question.getByRole('button')).toHaveText(['Not Now', 'Rate Now'])
  await checkAccessibility(page)
  // A click outside the dialog closes it and is measured like a tap on Not Now.
  await page.mouse.click(10, 10)
  await expect(question).toBeHidden()
  const tapped = async () => {
    await leaveForMoment(page)
    return eventsOf(backend, 'rating_prompt_tapped')
  }
  await expect.poll(tapped).toEqual([{ which_trigger: 'streak_7_days', action: 'not_now' }])

  currentCheckinStreak = 3
  for (let time = 0; time < 2; time++) {
    const before = backend.received('/v1/study/stats').length
    await study()
    // The app has to have asked for the streak again; otherwise a hidden question would prove
    // nothing.
    await expect.poll(() => backend.received('/v1/study/stats').length).toBeGreaterThan(before)
  }
  await expect(question).toBeHidden()
  // Still the one from the streak of seven, so neither further session brought the question back.
  expect(eventsOf(backend, 'rating_prompt_shown')).toHaveLength(1)
})

test('a search without a result offers what to do next, and is measured', async ({ page, backend, shownTexts }) => {
  const feedBack = [{ name: 'Answers within a day' }] // it leads nowhere
  backend.behave('/v5/app/config', { change: (usual) => ({ ...usual, feedBack }) })
  const variant = () => page.evaluate(() => localStorage.search_experiment_assignment_v1)
  await page.goto('/')
  // The variant has to be assigned before the search, since the test is written for this one.
  await expect.poll(variant).toContain('variant_a')
  await page.goto('/search')
  const field = page.getByRole('searchbox')
  await field.fill('zzzqx')
  await expect(page.getByRole('heading', { name: 'No exact match yet' })).toBeVisible()
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Tell us this word is missing' }).click()
  await expect.poll(() => shownTexts).toContain('Feedback entry is not configured yet.')
  await page.getByRole('button', { name: 'Try another spelling' }).press('Enter')
  // Typed without naming a field, so the button must have moved the focus to the search box. The
  // exact value below shows that the old query is gone as well.
  await page.keyboard.type('apple')
  await expect(field).toHaveValue('apple')
  // The word boundary lets "apple" match with text after it, but not "apples".
  await page
    .getByRole('button', { name: /^apple\b/ })
    .first()
    .click()
  await page.getByRole('button', { name: 'Favorite' }).first().click()
  await expect(page.getByRole('button', { name: 'Favorite', pressed: true }).first()).toBeVisible()
  const added = async () => {
    await leaveForMoment(page)
    return eventsOf(backend, 'word_added_from_search')
  }
  await expect.poll(added).toEqual([{ query: 'apple', word_id: 'apple' }])
  expect(eventsOf(backend, 'search_result_zero')).toContainEqual({ query: 'zzzqx' })
  expect(eventsOf(backend, 'zero_result_cta_clicked').map(({ cta_type }) => cta_type)).toEqual([
    'feedback_word',
    'switch_source',
  ])
  expect(eventsOf(backend, 'search_abandoned')).toContainEqual(expect.objectContaining({ query: 'zzzqx' }))
  // A search whose result was opened doesn't count as abandoned.
  expect(eventsOf(backend, 'search_abandoned')).not.toContainEqual(expect.objectContaining({ query: 'apple' }))
})

test('what breaks off because the learner leaves is no crash', async ({ page, backend, uncaughtErrors }) => {
  await page.goto('/')
  await expect(page.getByRole('main').first()).toBeVisible()
  await page.evaluate(() => {
    // The event is only dispatched and the page stays, so the app believes for a while that the
    // learner is leaving.
    window.dispatchEvent(new Event('beforeunload'))
    reportError(new Error('Broken off'))
  })
  const crashes = () => backend.received('POST /v1/app/crash-report').map(({ body }) => JSON.stringify(body))
  // The learner has only called another app.
  const fail = () => page.evaluate(() => reportError(new Error('A real fault')))
  // The fault is raised again in every round, because the first ones may still fall into the time
  // when errors are ignored.
  await expect.poll(() => fail().then(crashes)).toContainEqual(expect.stringContaining('A real fault'))
  // Checked after a later error has arrived, so the earlier one has had its chance to be sent.
  expect(crashes().join()).not.toContain('Broken off')
  uncaughtErrors.splice(0)
})
