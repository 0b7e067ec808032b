/*
 * Saves figures for one learner under a clock that is moved by hand, then loads them before and
 * after they run out.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakePreferences } from '#/platform/Preferences'
import { LastLearningFigures } from './learningFigures'

const figures = {
  book: { id: 'b', name: 'Travel', isDefault: false, type: 'user', glossaryBookId: 'b', coverUrl: null },
  reviewingCount: 1,
  masteredCount: 2,
  unseenCount: 3,
  totalCount: 6,
  learnCount: 3,
  reviewCount: 1,
  totalSteps: 10,
  completedSteps: 0,
}

test('the last figures are shown again for half an hour, to their own learner', async () => {
  const clock = new FakeClock()
  // This is the key for the user id `broken`; its book is a text instead of a record, so the
  // schema turns it down.
  const preferences = new FakePreferences({ glossary_stats_card_broken: '{"book":"Travel"}' })
  const last = new LastLearningFigures(preferences, clock)
  last.save('anna', figures)
  // At 30 minutes the age is below the limit of 31; one minute more reaches it, and the comparison
  // is strict.
  await clock.advance(30 * 60_000)
  expect(last.load('anna')).toMatchObject(figures)
  expect([last.load('ben'), last.load('broken')]).toEqual([undefined, undefined])
  await clock.advance(60_000)
  expect(last.load('anna')).toBeUndefined()
})
