/*
 * Groups a few dated words in a fixed time zone and checks the days, their order and the order of
 * the words within them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { groupGlossaryWordsByDay } from './groupGlossaryWordsByDay'

// Shanghai is eight hours ahead of UTC, so 16:10Z falls on the next day there and 15:50Z doesn't.
beforeEach(() => void vi.stubEnv('TZ', 'Asia/Shanghai'))
afterEach(() => void vi.unstubAllEnvs())

test("a word belongs to the day of the learner's calendar on which it was added", () => {
  // The time of `new` has no offset and is read as local time; taken as UTC it would fall on the
  // eleventh.
  const words = Object.entries({
    dawn: '2027-03-09T16:10:00.000Z', // ten past midnight, on the tenth
    dusk: '2027-03-09T15:50:00+00:00',
    new: '2027-03-10 23:59:59.000', // not yet stored
    old: '2026-12-31T12:00:00Z',
  }).map(([word, addTime]) => ({ id: word, word, addTime }))
  // The Swedish locale writes a date as year-month-day.
  const days = groupGlossaryWordsByDay(words).map(({ day, words }) => [
    new Date(day).toLocaleDateString('sv'),
    ...words.map(({ word }) => word),
  ])
  expect(days).toEqual([
    ['2027-03-10', 'dawn', 'new'],
    ['2027-03-09', 'dusk'],
    ['2026-12-31', 'old'],
  ])
})
