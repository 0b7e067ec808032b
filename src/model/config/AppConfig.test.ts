import { expect, test } from 'vitest'
import { DevMode } from '#/model/profile/DevMode'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { AppConfig } from './AppConfig'

function start(domain: string, origin = 'https://app.test') {
  const site = { domain, origin }
  const profile = new ProfileStore(new FakePreferences(), new FakeSecrets(), site)
  const devMode = new DevMode(profile)
  const config = new AppConfig(site, profile, devMode)
  const addresses = () => [
    config.baseUrl,
    config.bffBaseUrl,
    config.voiceBaseUrl,
    config.supabaseBaseUrl,
    config.uploadBaseUrl,
    config.wsUrl,
  ]
  return { profile, devMode, addresses }
}

test.each([
  ['http://localhost:3000', 'ws://localhost:3000/ws'],
  ['https://app.test', 'wss://app.test/ws'],
])('without a domain, everything answers on %s', (origin, socket) => {
  const folders = ['/api', '/bff', '/voices', '/data', '/upload'].map((folder) => origin + folder)
  expect(start('', origin).addresses()).toEqual([...folders, socket])
})

test('with a domain, each service has its host, from the next call on under the domain that was chosen', async () => {
  const { profile, addresses } = start('example.com')
  const under = (domain: string) => [
    `https://api.${domain}/api`,
    `https://api.${domain}/bff`,
    `https://api.${domain}/voices`,
    `https://data.${domain}`,
    `https://upload.${domain}`,
    `wss://api.${domain}/ws`,
  ]
  expect(addresses()).toEqual(under('example.com'))
  await profile.change({ smartHost: { country: 'CN', host: 'example.cn' } })
  expect(addresses()).toEqual(under('example.cn'))
})

test("the developer's server stands in for all but the uploads", async () => {
  const { devMode, addresses } = start('example.com')
  await devMode.setDevModeEnable(true)
  await devMode.setTestServer({ enable: true, server: 'test.host' })
  const server = 'https://test.host/api'
  expect(addresses()).toEqual([server, server, server, server, 'https://upload.example.com', 'wss://test.host/ws'])
})
