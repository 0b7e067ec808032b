import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { JsonObject } from '#/base/json'
import { FakeHttp } from '#/data/http/FakeHttp'
import { AppConfigRepository } from '#/model/config/AppConfigRepository'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { ProfileStore } from './ProfileStore'
import { RemoteConfig } from './RemoteConfig'

const site = { domain: 'example.com', origin: 'https://app.test' }

/** @param answers one for each request; the last one repeats. */
function start(...answers: (JsonObject | null | Promise<JsonObject>)[]) {
  const profile = new ProfileStore(new FakePreferences(), new FakeSecrets(), site)
  const clock = new FakeClock()
  const seen = { requests: 0, status: [] as unknown[] }
  const http = new FakeHttp(async (path, { params }) => {
    if (path === '/v1/app/recordAppStatus') seen.status.push(params?.status)
    else return { code: 200, result: await answers[Math.min(seen.requests++, answers.length - 1)] }
    return { code: 200 }
  })
  const repository = new AppConfigRepository(http, site, async () => '{}')
  const config = new RemoteConfig(profile, repository, site, clock)
  return { config, clock, seen, server: () => profile.state.appConfigInfo.serverConfig, profile }
}

const withSpeech = (ttsVersion: string) => ({ serverConfig: { audioUrl: 'https://a.test', ttsVersion } })

test('asks once for all who wait, and again for those who come later', async () => {
  const { config, seen, server } = start(withSpeech('4'))
  await Promise.all([config.pullRemoteConfigData(), config.pullRemoteConfigData()])
  expect([seen.requests, server().ttsVersion]).toEqual([1, '4'])
  await config.pullRemoteConfigData()
  expect(seen.requests).toBe(2)
})

test('keeps what it has when the new configuration is missing or unreadable', async () => {
  const { config, server } = start(withSpeech('4'), null, { serverConfig: { ttsVersion: '5' } })
  for (let time = 0; time < 3; time++) await config.pullRemoteConfigData()
  expect(server()).toMatchObject({ audioUrl: 'https://a.test', ttsVersion: '4' })
})

test('gives up on a request that got lost', async () => {
  const { config, clock, server } = start(new Promise<never>(() => {}), withSpeech('4'))
  const lost = config.pullRemoteConfigData()
  await clock.advance(60_000)
  await lost
  await config.pullRemoteConfigData()
  expect(server().ttsVersion).toBe('4')
})

test('keeps the version of speech when the new configuration brings none', async () => {
  const { config, server } = start(withSpeech(' 4 '), withSpeech(' '))
  await config.pullRemoteConfigData()
  await config.pullRemoteConfigData()
  expect(server().ttsVersion).toBe('4')
})

test('asks again after a change of the host, unless it is the one in use anyway', async () => {
  const { config, seen, profile } = start(null)
  await config.refreshSmartHost({ country: 'US', host: 'example.com' })
  expect([seen.requests, profile.state.smartHost?.host]).toEqual([0, 'example.com'])
  await config.refreshSmartHost({ country: 'CN', host: 'example.cn' })
  await config.refreshSmartHost({ country: 'CN', host: 'example.cn' })
  expect([seen.requests, profile.state.smartHost?.host]).toEqual([1, 'example.cn'])
  await config.refreshSmartHost({ country: 'US', host: 'example.com' })
  expect(seen.requests).toBe(2)
})

test('takes the configuration of the new host also while that of the old one is on its way', async () => {
  let arrive = (_: JsonObject) => {}
  const old = new Promise<JsonObject>((done) => (arrive = done))
  const { config, server } = start(old, withSpeech('new'))
  void config.pullRemoteConfigData()
  const change = config.refreshSmartHost({ country: 'CN', host: 'example.cn' })
  arrive(withSpeech('old'))
  await change
  expect(server().ttsVersion).toBe('new')
})

test('tells the server whether the app is seen', async () => {
  const { config, seen } = start(null)
  config.onSwitchToForeground()
  config.onSwitchToBackground()
  expect(seen).toEqual({ requests: 1, status: [1, 2] })
})
