/*
 * Checks when an update is offered, when it is held back and which addresses will do. A helper
 * builds the upgrade over one configuration, which serves both as the known one and as the answer
 * of the server, with a fake clock and a list of the breadcrumbs left.
 */
import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { usualConfigInfo } from '#/model/config/AppConfigInfoData'
import { appVersionInfoSchema } from '#/model/config/AppVersionInfoModel'
import type { Profile } from '#/model/profile/Profile'
import { AppUpgrade } from './AppUpgrade'

const site = { domain: '', origin: 'https://app.test' }
const androidUrl = 'https://files.test/app.apk'

function start(published: object | null, app = { appVersion: '1.18.0', buildNumber: '120' }) {
  const clock = new FakeClock()
  const appVersionInfo = published && parse(appVersionInfoSchema, published)
  const appConfigInfo = { ...usualConfigInfo(site), appVersionInfo }
  const profile = {
    state: { appConfigInfo, showUpdateAppTime: null } as unknown as Profile,
    // Writes into the same state that the next check reads; otherwise the day of the last offer
    // would be lost and the update offered again.
    change: async (change: Partial<Profile>) => {
      Object.assign(profile.state, change)
      return true
    },
  }
  const traces: string[] = []
  const upgrade = new AppUpgrade(
    app,
    profile,
    { getAppConfigInfo: async () => appConfigInfo },
    { addBreadcrumb: async (_, message) => void traces.push(message) },
    clock,
  )
  return { upgrade, clock, traces }
}

// The app is build 120 of 1.18.0. The Android build number goes before the general one, so 121
// wins over 1. "beta" is no number and compares as not newer, which leaves the decision to the
// version. There 1.18 equals 1.18.0, and 1.9.9 is older because 9 is less than 18.
test.each([
  ['a newer build', { androidBuildNumber: '121', buildNumber: '1', versionName: '1.18.0' }, true],
  ['the same build', { buildNumber: '120', versionName: '1.18.0' }, false],
  ['a newer version, whatever its build is called', { buildNumber: 'beta', versionName: '1.19' }, true],
  ['the same version in other words', { buildNumber: 'beta', versionName: '1.18' }, false],
  ['an older version', { buildNumber: '119', versionName: '1.9.9' }, false],
])('%s', async (_, published, isNewer) => {
  const answer = await start({ androidUrl, ...published }).upgrade.check({ isDriving: true })
  expect(answer).toEqual(isNewer ? expect.objectContaining({ address: androidUrl, isForced: false }) : 'latest')
})

test('an update is offered once a day, unless the learner asks or the app needs it', async () => {
  const newer = { androidUrl, buildNumber: '121' }
  const { upgrade, clock } = start(newer)
  expect(await upgrade.check()).toMatchObject({ address: androidUrl })
  expect(await upgrade.check()).toBeUndefined()
  // Asking neither looks at the day of the last offer nor changes it.
  expect(await upgrade.check({ isDriving: true })).toMatchObject({ address: androidUrl })
  await clock.advance(24 * 60 * 60 * 1000)
  expect(await upgrade.check()).toMatchObject({ address: androidUrl })

  // Type 2 makes the update a forced one, which is offered twice on the same day.
  const needed = start({ ...newer, upgradeType: 2 }).upgrade
  for (let start = 0; start < 2; start++) expect(await needed.check()).toMatchObject({ isForced: true })
})

// A package must come by https, whatever the case of its ending, while a page may come by http.
// The build is newer in each row, so that the check gets as far as the address.
test.each([
  ['https://files.test/app.APK', true],
  ['http://files.test/app.apk', false],
  ['http://store.test/page', true],
  ['market://details', false],
  ['https://', false],
  [' ', false],
])('the address %j can be used: %s', async (androidUrl, isUsable) => {
  const { upgrade, traces } = start({ androidUrl, buildNumber: '121' })
  const answer = await upgrade.check()
  expect([typeof answer === 'object', traces]).toEqual(isUsable ? [true, []] : [false, ['missing_update_url']])
})

test('a server that tells of no version offers nothing', async () => {
  // The version name 9.0 would be newer, but without a build number the check ends before it
  // compares.
  for (const published of [null, { versionName: '9.0', androidUrl }])
    expect(await start(published).upgrade.check({ isDriving: true })).toBeUndefined()
})
