import { expect, test } from 'vitest'
import { dayOf } from '#/base/dates/calendar'
import { UserWordLearningCompletionLog } from '#/data/synced/models/UserWordLearningCompletionLog'
import { describeSession } from './describeSession'

const session = (startTime: string) =>
  UserWordLearningCompletionLog.create(
    {
      ...{ id: '1', userId: 'anna', learningDuration: 61_000, content: '[]', status: 'DONE' },
      ...{ createdAt: startTime, startTime, endTime: '2027-01-02T16:05:00Z' },
    },
    { now: () => 0 },
  )

// In Shanghai it is five past midnight, on Sunday, the third.
test.each([
  ['2027-01-02T15:50:00Z', '2027-01-02', [6]],
  ['2027-01-02T16:01:00Z', '2027-01-03', [0, 1]],
])('a session that began at %s counts for %s, in the week of that day', (startTime, day, checkedDays) => {
  const result = describeSession(session(startTime), [1], Date.parse('2027-01-02T16:05:00Z'))
  expect([dayOf(result.day), [...result.checkedDays].sort()]).toEqual([day, checkedDays])
})
