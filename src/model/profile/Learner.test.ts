/*
 * Walks one profile through sign-ins and sign-outs and checks who hears of it and which stored
 * values each learner sees. Every test builds a store and a Learner over the same fake
 * preferences; a change of the profile's user then runs through Learner to its listeners and, in
 * the last two tests, to LearnerPreferences.
 */
import { parse } from 'valibot'
import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { StudySettingsService } from '#/model/settings/StudySettingsService'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { Learner, onNewAccount, onOtherAccount } from './Learner'
import { LearnerPreferences } from './LearnerPreferences'
import { ProfileStore } from './ProfileStore'
import { userSchema } from './User'

/**
 * Has no username, so this account cannot claim the place of the first learner; anna and ben can.
 */
const device = parse(userSchema, { id: 'd1' })
const anna = parse(userSchema, { id: 'u1', username: 'anna', supabaseUserId: 'b1' })
const ben = parse(userSchema, { id: 'u2', username: 'ben' })

function start(preferences = new FakePreferences()) {
  const profile = new ProfileStore(preferences, new FakeSecrets(), { domain: '', origin: 'https://app.test' })
  return { preferences, profile, learner: new Learner(profile, preferences) }
}

test('tells when somebody else uses the app, and of nothing else', async () => {
  const { profile, learner } = start()
  // Returns the state at the moment of the call, so that the results below hold one snapshot per
  // notification.
  const hear = vi.fn(() => learner.state)
  learner.subscribe(hear)

  await profile.change({ token: 'of-device', user: device })
  await profile.change({ user: { ...device, supabaseUserId: 'b0' } })
  // Token and learning goal are no part of Learner's state, so five changes make only four
  // snapshots.
  await profile.change({ token: 'renewed', user: { ...device, supabaseUserId: 'b0', learningGoal: 'travel_abroad' } })
  await profile.change({ user: anna })
  await profile.change({ token: null, user: null })
  expect(hear.mock.results.map(({ value }) => value)).toEqual([
    { id: 'd1', supabaseUserId: undefined, owner: '' },
    { id: 'd1', supabaseUserId: 'b0', owner: '' },
    { id: 'u1', supabaseUserId: 'b1', owner: '' },
    { id: undefined, supabaseUserId: undefined, owner: 'nobody' },
  ])
})

test('what comes from the API stays when the hosted backend gets to know the same learner later', async () => {
  const { profile, learner } = start()
  const hear = vi.fn()
  onNewAccount(learner, hear)
  await profile.change({ user: device })
  await profile.change({ user: { ...device, supabaseUserId: 'b0' } })
  expect(hear).toHaveBeenCalledTimes(1)
  await profile.change({ user: anna })
  expect(hear).toHaveBeenCalledTimes(2)
})

test('a new device goes on with what it shows when its account comes, until another one does', async () => {
  const { profile, learner } = start()
  const hear = vi.fn()
  onOtherAccount(learner, hear)
  await profile.change({ token: 'of-device', user: device })
  // The id went from undefined to 'd1', which does not count. Below, 'd1' to 'u1' and 'u1' to
  // undefined do, and the step from undefined back to 'd1' again does not: two calls.
  expect(hear).not.toHaveBeenCalled()
  await profile.change({ user: anna })
  await profile.change({ token: null, user: null })
  await profile.change({ token: 'of-device', user: device })
  expect(hear).toHaveBeenCalledTimes(2)
})

test('each learner of a phone has other settings, and what was chosen before goes to the first who signs in', async () => {
  const { preferences, profile, learner } = start(new FakePreferences({ study_words_per_group: '30' }))
  const own = new LearnerPreferences(preferences, learner)
  const study = new StudySettingsService(own, new FakeClock())
  const words = () => study.state.studyWordsPerGroup
  const seen: number[] = []
  study.subscribe(() => seen.push(words()))

  await profile.change({ user: device })
  await profile.change({ user: anna })
  expect(words()).toBe(30)
  study.change({ studyWordsPerGroup: 50 })
  await profile.change({ user: null })
  await profile.change({ user: device })
  // Anna has claimed 'first_learner', so the device's owner mark is now 'd1'. Her key bears no
  // mark and is hidden from it, which leaves the default of 20.
  expect([words(), own.keys()]).toEqual([20, []])
  await profile.change({ user: ben })
  expect(words()).toBe(20)
  study.change({ studyWordsPerGroup: 10 })
  await profile.change({ user: anna })
  // 50 is Anna's change, 20 the sign-out, 10 Ben's change under 'study_words_per_group@u2', and
  // the last 50 her unmarked key again. Ben's arrival adds nothing, as 20 stays 20.
  expect(seen).toEqual([50, 20, 10, 50])

  const nextStart = new LearnerPreferences(preferences, new Learner(profile, preferences))
  expect(nextStart.get('study_words_per_group')).toBe('50')
})

test('what another tab writes for another learner changes nothing here', async () => {
  const { preferences, profile, learner } = start()
  await profile.change({ user: anna })
  const own = new LearnerPreferences(preferences, learner)
  const hear = vi.fn()
  own.onChange(hear)
  preferences.set('learning_mode@u2', 'x')
  expect(hear).not.toHaveBeenCalled()
  // Anna was the first to sign in, so her mark is empty and the bare key is hers.
  preferences.set('learning_mode', 'x')
  expect(hear).toHaveBeenCalledWith('learning_mode', false)
})
