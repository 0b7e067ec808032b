/*
 * Checks when `AppRatingPromptService` asks for a rating and what it remembers. Time moves only by
 * the fake clock, and the preferences outlive a restart. What was asked is read from the tracked
 * events, two for each question: shown and tapped.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { ProfileStore } from '#/model/profile/ProfileStore'
import { FakePreferences } from '#/platform/Preferences'
import { type AppRatingPromptAction, AppRatingPromptService } from './AppRatingPromptService'

const day = 24 * 60 * 60 * 1000

/**
 * `state` and `store` are read anew at each call, so a test can change the learner or the store
 * midway. Without an `answer` the question counts as put away, which is tracked as "not_now".
 */
function start({ answer }: { answer?: AppRatingPromptAction } = {}) {
  const clock = new FakeClock()
  const preferences = new FakePreferences()
  const events: string[] = []
  const state = { user: { id: 'ann' } }
  const store = { isOpen: false, isAvailable: true }
  // A new service over the same preferences: stored counts and times stay, the mark of an error is
  // gone.
  const restart = () => {
    const service = new AppRatingPromptService({
      clock,
      preferences,
      profile: { state } as unknown as Pick<ProfileStore, 'state'>,
      analytics: {
        track: (event, properties = {}) => void events.push([event, ...Object.values(properties)].join(' ')),
      },
      review: {
        isAvailable: () => store.isAvailable,
        openStoreListing: () => {
          store.isOpen = true
        },
      },
      ask: async () => answer,
    })
    service.init()
    return service
  }
  return { clock, preferences, events, state, store, restart, service: restart() }
}

test('a streak asks after three days, again only after half a year, and three times at most', async () => {
  const { clock, events, service } = start()
  await clock.advance(3 * day - 1)
  await service.recordStudyStreak(3)
  expect(events).toEqual([])
  await clock.advance(1)
  // Only streaks of exactly 3 and 7 days are triggers; a longer one doesn't make up for them.
  for (const streak of [1, 2, 4, 5, 6, 8]) await service.recordStudyStreak(streak)
  expect(events).toEqual([])
  await service.recordStudyStreak(7)
  expect(events).toEqual(['rating_prompt_shown streak_7_days', 'rating_prompt_tapped streak_7_days not_now'])

  const asked = []
  for (let year = 0; year < 3; year++) {
    await clock.advance(180 * day - 1)
    await service.recordStudyStreak(3)
    // Half the number of events is the number of questions so far. In each round the first value
    // is taken 1 ms before the rest of 180 days is over, the second right at its end. The third
    // question is the last, so the final round adds none.
    asked.push(events.length / 2)
    await clock.advance(1)
    await service.recordStudyStreak(3)
    asked.push(events.length / 2)
  }
  expect(asked).toEqual([1, 2, 2, 3, 3, 3])
})

test('the first and the tenth article ask, one that is finished again does not', async () => {
  const { clock, events, service } = start({ answer: 'rate_now' })
  await clock.advance(3 * day)
  await service.recordArticleCompleted('a')
  expect(events).toHaveLength(2)
  await clock.advance(180 * day)
  // "a" is known already, so these make nine articles, and "j" is the tenth.
  for (const id of ['a', ...'bcdefghi']) await service.recordArticleCompleted(id)
  expect(events).toHaveLength(2)
  await service.recordArticleCompleted('j')
  expect(events.at(-1)).toBe('rating_prompt_tapped articles_completed_10 rate_now')
})

test('nobody is asked after an error, until the app is started again; only "Rate Now" opens the store', async () => {
  const { clock, events, service, restart, store } = start({ answer: 'rate_now' })
  await clock.advance(3 * day)
  service.markSessionHadError()
  await service.recordStudyStreak(7)
  expect([events, store.isOpen]).toEqual([[], false])
  // The streak that was passed over stored no time of asking, so there is no half year to wait
  // for.
  await restart().recordStudyStreak(7)
  expect(store.isOpen).toBe(true)
})

test('another learner has another count, and without a store nothing is counted', async () => {
  const { clock, preferences, service, state, store } = start()
  store.isAvailable = false
  await clock.advance(3 * day)
  await service.recordStudyStreak(7)
  // The store is looked at before the count and the time are written, so just the first meeting
  // with the learner is kept.
  expect(preferences.keys()).toEqual(['app_rating_prompt_ann_first_seen_at_ms'])
  // An id of blanks is trimmed to nothing and shares the keys of "anonymous", whose three days
  // begin now.
  state.user.id = ' '
  await service.recordStudyStreak(7)
  expect(preferences.keys()).toContain('app_rating_prompt_anonymous_first_seen_at_ms')
})
