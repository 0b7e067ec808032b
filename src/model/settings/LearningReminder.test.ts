import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakePreferences } from '#/platform/Preferences'
import { FakeReminders } from '#/platform/Reminders'
import { LearningReminder } from './LearningReminder'
import { StudySettingsService } from './StudySettingsService'

function open(reminders: FakeReminders, preferences = new FakePreferences()) {
  const settings = new StudySettingsService(preferences, new FakeClock())
  const scheduled = () => reminders.scheduled.get('learning_reminder')
  return { reminder: new LearningReminder(reminders, settings), settings, preferences, scheduled }
}

test('reminds at the chosen time, also after a new start, until it is switched off', async () => {
  const { reminder, preferences, scheduled } = open(new FakeReminders())
  expect(await reminder.choose({ isEnabled: true, hour: 7, minute: 5 })).toBe(true)
  expect(scheduled()).toMatchObject({ hour: 7, minute: 5 })

  const next = open(new FakeReminders(), preferences)
  await next.reminder.start()
  expect(next.scheduled()).toMatchObject({ hour: 7, minute: 5 })
  await next.reminder.choose({ isEnabled: false, hour: 7, minute: 5 })
  expect(next.scheduled()).toBeUndefined()
})

test('stays off, but keeps its time, when the learner allows no notifications', async () => {
  const { reminder, settings, scheduled } = open(new FakeReminders(false))
  expect(await reminder.choose({ isEnabled: true, hour: 7, minute: 5 })).toBe(false)
  expect(settings.state).toMatchObject({ reminderEnabled: false, reminderHour: 7, reminderMinute: 5 })
  expect(scheduled()).toBeUndefined()
})
