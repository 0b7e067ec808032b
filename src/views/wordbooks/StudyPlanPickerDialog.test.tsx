import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { LearningDay } from '#/model/learning/LearningDay'
import { renderStack } from '#/ui/testing/renderStack'
import { StudyPlanPickerDialog } from './StudyPlanPickerDialog'
import { getCompletionDate, getStudyPlan } from './StudyPlanWheels'

test.each([
  [12, 15],
  [15, 15],
  [101, 200],
  [300, 200],
])('%i words a day are nearest to the plan of %i', (wordsPerDay, plan) => {
  expect(getStudyPlan(wordsPerDay)).toBe(plan)
})

test.each([
  [95, '2027-03-06'],
  [100, '2027-03-06'],
  [101, '2027-03-07'],
  [0, '2027-03-01'],
])('%i words, 20 a day from the first of March on, end on %s', (unseenCount, date) => {
  expect(getCompletionDate(new Date(2027, 2, 1, 23).getTime(), unseenCount, 20)).toBe(date)
})

test('words a day and the last day turn each other', async () => {
  const plans: (number | undefined)[] = []
  const { services, navigator, clock } = await renderStack(null)
  const learning = { state: { bookLearningStats: { unseenCount: 100 } }, subscribe: () => () => {} }
  services.add(Clock, () => clock).add(LearningDay, () => learning as unknown as LearningDay)
  navigator.open({ content: <StudyPlanPickerDialog wordsPerDay={20} onClose={(plan) => void plans.push(plan)} /> })

  const words = page.getByRole('spinbutton', { name: 'Words per study session' })
  const date = page.getByRole('spinbutton', { name: 'Estimated Completion' })
  const dateOf = (wordsPerDay: number) => getCompletionDate(clock.now(), 100, wordsPerDay)
  await expect.element(date).toHaveAttribute('aria-valuetext', dateOf(20))
  words.element().focus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(date).toHaveAttribute('aria-valuetext', dateOf(25))
  const rowInMiddle = (wheel: typeof date) => {
    const { scrollTop, scrollHeight } = wheel.element()
    return Math.round((scrollTop / scrollHeight) * 25 * 10) / 10
  }
  await expect.poll(() => rowInMiddle(date)).toBe(4)

  date.element().focus()
  await userEvent.keyboard('{ArrowUp}')
  await expect.element(words).toHaveAttribute('aria-valuetext', '20')
  await expect.poll(() => rowInMiddle(words)).toBe(3)
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect.poll(() => plans).toEqual([20])
})
