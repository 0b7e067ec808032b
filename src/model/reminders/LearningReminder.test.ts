import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import { FakePreferences } from '#/platform/Preferences'
import { FakeReminders } from '#/platform/Reminders'
import { LearningReminder } from './LearningReminder'

function open(reminders: FakeReminders, preferences = new FakePreferences(), clock = new FakeClock()) {
  const settings = new StudySettingsService(preferences, clock)
  const scheduled = () => reminders.scheduled.get('learning_reminder')
  return { reminder: new LearningReminder(reminders, settings, preferences), settings, preferences, scheduled }
}

test('reminds at the chosen time, also after a new start, until it is switched off', async () => {
  const { reminder, preferences, scheduled } = open(new FakeReminders())
  expect(await reminder.choose({ isEnabled: true, hour: 7, minute: 5 })).toBe(true)
  expect(scheduled()).toMatchObject({ hour: 7, minute: 5, link: 'tavrino://word-learning' })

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

test('reminds no more on a day whose words are done, also after a new start', async () => {
  const clock = new FakeClock(new Date('2027-03-01T18:00').getTime())
  const { reminder, preferences } = open(new FakeReminders(), undefined, clock)
  await reminder.choose({ isEnabled: true, hour: 20, minute: 30 })
  await reminder.skipDay(clock.now())
  const next = open(new FakeReminders(), preferences, clock)
  await next.reminder.start()
  expect(next.scheduled()?.skippedUntil).toBe(new Date('2027-03-02T00:00').getTime())
})
