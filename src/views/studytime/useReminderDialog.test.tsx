import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { ReminderChoice } from '#/model/reminders/LearningReminder'
import { Sheets } from '#/ui/sheet'
import { renderStack } from '#/ui/testing/renderStack'
import { useReminderDialog } from './useReminderDialog'

const before = { isEnabled: false, hour: 20, minute: 7 }

function Opener({ onChoice }: { onChoice: (choice: ReminderChoice | undefined) => void }) {
  const showReminderDialog = useReminderDialog()
  return (
    <button type="button" onClick={() => void showReminderDialog(before).then(onChoice)}>
      Open
    </button>
  )
}

async function open() {
  const choices: (ReminderChoice | undefined)[] = []
  const { services, navigator } = await renderStack(null)
  services.add(Sheets, () => new Sheets(navigator))
  navigator.open({ content: <Opener onChoice={(choice) => void choices.push(choice)} /> })
  await page.getByRole('button', { name: 'Open' }).click()
  return choices
}

test('a reminder that is left as it was changes nothing', async () => {
  const choices = await open()
  const toggle = page.getByRole('switch', { name: 'Learning Reminder' })
  const time = page.getByRole('button', { name: 'Reminder Time' })
  await expect.element(time).toBeDisabled()
  await toggle.click()
  await expect.element(time).toBeEnabled()
  await toggle.click()
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => choices).toEqual([undefined])
})

test('a new time is kept when it was confirmed', async () => {
  const choices = await open()
  await page.getByRole('switch', { name: 'Learning Reminder' }).click()
  const time = page.getByRole('button', { name: 'Reminder Time' })
  await time.click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect.element(time).toHaveTextContent('20:07')
  await time.click()
  await expect.element(page.getByRole('spinbutton', { name: 'Minute' })).toHaveAttribute('aria-valuetext', '05')
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect.element(time).toHaveTextContent('20:05')
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => choices).toEqual([{ isEnabled: true, hour: 20, minute: 5 }])
})
