import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakePreferences } from '#/platform/Preferences'
import { OnboardingProfileStore } from './OnboardingProfileStore'
import { OnboardingRecommendationService } from './OnboardingRecommendation'

const usual = { goal: 'hobby_interests', level: 'B1', daily_minutes: 5, completed_at_ms: 0, skipped: false }

test('answers are kept, and unknown ones become the usual', () => {
  const preferences = new FakePreferences({ onboarding_day0_pending: 'true' })
  const store = new OnboardingProfileStore(preferences, new FakeClock(1_700_000_000_000))
  const at = { completed_at_ms: 1_700_000_000_000 }
  expect(store.complete({ goal: 'fame', level: 'C2', daily_minutes: 7 })).toEqual({ ...usual, ...at, level: 'C2' })
  expect(store.skip()).toEqual({ ...usual, ...at, skipped: true })
  expect(store.read()).toEqual({ ...usual, ...at, skipped: true })
  expect([...preferences.values]).toEqual([
    [
      'onboarding_profile_v1',
      '{"goal":"hobby_interests","level":"B1","daily_minutes":5,"completed_at_ms":1700000000000,"skipped":true}',
    ],
    ['onboarding_completed_at', '1700000000000'],
  ])
})

test.each([
  ['{"goal":"travel_abroad"}', { ...usual, goal: 'travel_abroad' }],
  ['{"level":"D1","daily_minutes":null}', { ...usual, level: 'D1' }],
  ['{"daily_minutes":"10"}', undefined],
  ['[]', undefined],
  ['{', undefined],
])('%s on the phone is read as %o', (onboarding_profile_v1, profile) => {
  const preferences = new FakePreferences({ onboarding_profile_v1 })
  expect(new OnboardingProfileStore(preferences, new FakeClock()).read()).toEqual(profile)
})

test.each([
  [{ goal: 'travel_abroad' }, 'travel_sentences'],
  [{ goal: 'exam_score_improvement', skipped: true }, 'default_home'],
  [{ goal: 'fame' }, 'default_home'],
  [undefined, 'default_home'],
])('who answered %o is advised %s', (answers, contentId) => {
  const profile = answers && { ...usual, ...answers }
  expect(OnboardingRecommendationService.resolve(profile).contentId).toBe(contentId)
})
