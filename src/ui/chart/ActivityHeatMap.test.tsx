/*
 * Renders the map with a clock set to noon on 10 March 2025, reads the squares' data-level from
 * the document and turns the months until a button is disabled. With values, the month of the
 * first day is the limit; without them, the same month a year ago.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock, FakeClock } from '#/base/Clock'
import { renderStack } from '#/ui/testing/renderStack'
import { ActivityHeatMap } from './ActivityHeatMap'

const onTenthOfMarch = new FakeClock(new Date(2025, 2, 10, 12).getTime())

async function show(values: Record<string, number>) {
  const { navigator, services } = await renderStack(null)
  services.add(Clock, () => onTenthOfMarch)
  navigator.open({ content: <ActivityHeatMap values={values} describe={(date, value) => `${date}: ${value}`} /> })
}

const back = page.getByRole('button', { name: 'Previous month' })
const on = page.getByRole('button', { name: 'Next month' })
const level = (date: string) => document.querySelector<HTMLElement>(`[data-date="${date}"]`)?.dataset.level

test('shows three months up to today and colours each day by the best one of all', async () => {
  await show({ '2024-11-30': 12, '2025-01-01': 1, '2025-01-02': 3, '2025-03-10': 9, '2025-03-11': 12 })
  await expect.element(page.getByText('2025-01 ~ 2025-03')).toBeVisible()
  await expect.element(page.getByRole('img', { name: '2025-03-10: 9' })).toBeVisible()
  const days = ['2024-12-31', '2025-01-01', '2025-01-02', '2025-01-03', '2025-03-10', '2025-03-11']
  // The 12 in November is out of sight but still sets the scale: 3 gives 1 + floor(3 / 12 * 4) =
  // 2, and 9 gives 4. Days outside the span carry no data-date, hence undefined.
  expect(days.map(level)).toEqual([undefined, '1', '2', '0', '4', undefined])

  await expect.element(on).toBeDisabled()
  await back.click()
  await back.click()
  await expect.element(page.getByText('2024-11 ~ 2025-01')).toBeVisible()
  await expect.element(back).toBeDisabled() // nothing lies further back
  expect(level('2024-11-30')).toBe('4')
})

test('without any activity it goes back a year', async () => {
  await show({})
  // Ten steps back from March 2025 end at May 2024, so the first month in sight is March 2024.
  for (let month = 0; month < 10; month++) await back.click()
  await expect.element(page.getByText('2024-03 ~ 2024-05')).toBeVisible()
  await expect.element(back).toBeDisabled()
})
