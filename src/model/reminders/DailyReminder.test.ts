import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { ValueStore } from '#/base/Store'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { dailyStudySchema } from '#/model/studytime/DailyStudy'
import { FakePreferences } from '#/platform/Preferences'
import { FakeReminders, nextDailyTime } from '#/platform/Reminders'
import { DailyReminder } from './DailyReminder'

function start({ isAllowed = true, preferences = new FakePreferences() } = {}) {
  const reminders = new FakeReminders(isAllowed)
  const day = { isCheckinSuccess: false }
  const delivered = Object.assign(new ValueStore(0), { getWaiting: async () => [] })
  const repository = { today: '2026-03-10', getDaily: async () => [parse(dailyStudySchema, day)] }
  const texts = new AppLocalizations(async () => '{}')
  const clock = new FakeClock(Date.parse('2026-03-10T07:00+08:00'))
  const reminder = new DailyReminder(
    reminders,
    repository,
    delivered,
    { state: { minutes: 5 } },
    texts,
    preferences,
    clock,
  )
  return {
    reminder,
    reminders,
    day,
    delivered,
    preferences,
    scheduled: () => reminders.scheduled.get('study_daily_reminder'),
  }
}

test('reminds at the chosen time until it is switched off, also after a new start and in another tab', async () => {
  const { reminder, preferences, scheduled } = start()
  await reminder.start()
  expect(scheduled()).toBeUndefined()
  expect(await reminder.enable(true)).toBe(true)
  expect(scheduled()).toMatchObject({ hour: 20, minute: 0, title: 'Study Check-in Reminder' })
  await reminder.setTime(7, 35)
  expect(scheduled()).toMatchObject({ hour: 7, minute: 35 })

  const next = start({ preferences })
  await next.reminder.start()
  expect(next.scheduled()).toMatchObject({ hour: 7, minute: 35 })
  await next.reminder.enable(false)
  expect([next.scheduled(), scheduled()]).toEqual([undefined, undefined])
  expect(start({ preferences }).reminder.state.isEnabled).toBe(false)
})

test('stays off when the learner allows no notifications', async () => {
  const { reminder, preferences } = start({ isAllowed: false })
  expect(await reminder.enable(true)).toBe(false)
  expect(reminder.state.isEnabled).toBe(false)
  expect(preferences.keys()).toEqual([])
})

test('leaves the learner alone until the end of a day that has reached its goal, also before breakfast', async () => {
  const { reminder, day, delivered, scheduled } = start()
  await reminder.enable(true)
  expect(await scheduled()?.isNeeded()).toBe(true)
  expect(scheduled()?.skippedUntil).toBe(0)
  day.isCheckinSuccess = true
  delivered.value++
  await expect.poll(() => scheduled()?.skippedUntil).toBe(Date.parse('2026-03-11T00:00+08:00'))
  expect(await scheduled()?.isNeeded()).toBe(false)
})

test.each([
  ['2026-03-10T19:59', '2026-03-10T20:00'],
  ['2026-03-10T20:00', '2026-03-10T20:00'],
  ['2026-03-10T20:30', '2026-03-11T20:00'],
])('after %s the next time is %s', (now, next) => {
  expect(nextDailyTime(Date.parse(now), { hour: 20, minute: 0 })).toBe(Date.parse(next))
})
