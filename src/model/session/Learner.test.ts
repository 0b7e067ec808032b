import { parse } from 'valibot'
import { expect, test, vi } from 'vitest'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { Learner } from './Learner'
import { userSchema } from './User'

test('tells when somebody else uses the app, and of nothing else', async () => {
  const profile = new ProfileStore(new FakePreferences(), new FakeSecrets(), { domain: '', origin: 'https://app.test' })
  const learner = new Learner(profile)
  const hear = vi.fn(() => learner.state)
  learner.subscribe(hear)

  const device = parse(userSchema, { id: 'd1' })
  await profile.change({ token: 'of-device', user: device })
  await profile.change({ user: { ...device, supabaseUserId: 'b0' } })
  await profile.change({ token: 'renewed', user: { ...device, supabaseUserId: 'b0', learningGoal: 'travel_abroad' } })
  await profile.change({ user: parse(userSchema, { id: 'u1', username: 'anna', supabaseUserId: 'b1' }) })
  await profile.change({ token: null, user: null })
  expect(hear.mock.results.map(({ value }) => value)).toEqual([
    { id: 'd1', supabaseUserId: undefined },
    { id: 'd1', supabaseUserId: 'b0' },
    { id: 'u1', supabaseUserId: 'b1' },
    { id: undefined, supabaseUserId: undefined },
  ])
})
