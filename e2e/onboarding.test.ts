/*
 * Walks through the questions of the first day, once answering them and once skipping them. The
 * first test compares the events that reach the backend, the second the profile left in
 * `localStorage`.
 */
import type { Page } from '@playwright/test'
import { checkAccessibility, expect, test, turnApp } from './fixture'
import { trackedEvents } from './trackedEvents'

const button = (page: Page, name: string) => page.getByRole('button', { name })

test('who answers the questions of the first day is told what to begin with', async ({ page, backend }) => {
  await page.goto('/onboarding')
  await expect(button(page, 'Continue')).toBeDisabled()
  await checkAccessibility(page)
  await button(page, 'Travel Abroad').click()
  await button(page, 'A2').click()
  // The tap on "A2" had already led on to the third question. "Continue" passes the second one
  // again with the answer kept, yet its completion appears only once among the events below.
  await page.goBack() // one question
  await button(page, 'Continue').click()
  await button(page, '10 minutes').click()
  await checkAccessibility(page)
  await button(page, 'Show my first recommendation').click()
  await expect(page.getByRole('heading', { name: 'Practice useful travel sentences' })).toBeVisible()
  await checkAccessibility(page)
  await button(page, 'Start learning').click()
  await expect(page).toHaveURL(/\/sentence-library/)
  await page.goBack()
  await button(page, 'Back to home').click()
  await expect(page).toHaveURL(/\/home$/)

  await turnApp(page, 'hidden') // the app sends what waits
  // Keeps the events of the onboarding and shortens their names, so `onboarding_step_completed`
  // becomes `step_completed`.
  const events = () =>
    trackedEvents(backend)
      .filter(({ event }) => event.startsWith('onboarding_'))
      .map(({ event, properties }) => [event.replace('onboarding_', ''), properties])
  const goal = 'travel_abroad'
  const advice = { content_type: 'sentence_library', content_id: 'travel_sentences' }
  // The comparison is strict about order, number and properties, and each step repeats the answers
  // given before it. Only the duration may vary.
  await expect.poll(events).toEqual([
    ['started', {}],
    ['step_completed', { step: 1, goal }],
    ['step_completed', { step: 2, goal, level: 'A2' }],
    ['step_completed', { step: 3, goal, level: 'A2', daily_minutes: 10 }],
    ['completed', { goal, level: 'A2', daily_minutes: 10, duration_ms: expect.any(Number) }],
    ['recommendation_shown', { goal, level: 'A2', ...advice }],
    ['recommendation_clicked', advice],
  ])
})

test('who skips them gets a beginning that suits everybody', async ({ page }) => {
  await page.goto('/onboarding')
  await button(page, 'Career Advancement').click()
  // The second click of the pair must not carry over to the recommendation and dismiss it.
  await button(page, 'Skip').dblclick()
  await expect(page.getByText('No problem.')).toBeVisible()
  await button(page, 'Start learning').click()
  await expect(page).toHaveURL(/\/home$/)
  const profile = await page.evaluate(() => {
    // Only the beginning of the key is fixed here, so the entry is searched for by prefix.
    const key = Object.keys(localStorage).find((key) => key.startsWith('onboarding_profile_v1'))
    return JSON.parse(localStorage[key ?? ''])
  })
  // The goal is the default one, although "Career Advancement" was chosen: skipping discards
  // earlier answers.
  expect(profile).toMatchObject({ goal: 'hobby_interests', level: 'B1', daily_minutes: 5, skipped: true })
})
