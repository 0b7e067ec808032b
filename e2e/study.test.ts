import type { Page } from '@playwright/test'
import { checkAccessibility, expect, test } from './fixture'

const minutes = (count: number, date: string, resourceId = 'book') => ({
  sessionId: `${date} ${resourceId}`,
  resourceType: 'word',
  resourceId,
  activityType: 'word_player',
  durationMs: count * 60_000,
  date,
})

/** The app on a day, with a daily goal. */
async function openOn(page: Page, time: string, goalMinutes: number) {
  await page.clock.install({ time })
  await page.addInitScript((goal) => localStorage.setItem('daily_study_goal_minutes', String(goal)), goalMinutes)
  await page.goto('/home/mine')
}

test('a day beyond its goal is praised, and a higher goal takes the praise back', async ({ page, backend }) => {
  await backend.seed({ study: [minutes(12, '2026-03-10')] })
  await openOn(page, '2026-03-10T12:00:00Z', 5)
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
  for (let step = 0; step < 4; step++) await slider.press('ArrowRight')
  await expect(page.getByRole('dialog')).toContainText('30 minutes')
  await checkAccessibility(page)
  await page.getByRole('button', { name: 'Close' }).click()
  await expect(page.getByText('Goal Achieved')).toBeHidden()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(today).toContainText('Study Goal 30 minutes')
})

test('the statistics tell days, months and the streak', async ({ page, backend }) => {
  const study = [minutes(25, '2026-03-10'), minutes(10, '2026-03-09'), minutes(5, '2026-02-28')]
  await backend.seed({ study })
  await openOn(page, '2026-03-10T12:00:00Z', 5)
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
