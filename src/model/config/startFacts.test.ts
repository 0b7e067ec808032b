import { expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { AppDeviceInfo } from './AppDeviceInfo'
import { FeatureSwitchConfig } from './FeatureSwitchConfig'

const facts = { platformVersion: '15', model: 'Pixel' }
const fail = () => {
  throw new Error('secret')
}

test('draws one device id and keeps it', () => {
  const preferences = new FakePreferences()
  const device = { facts: async () => facts, timeZone: () => ({ name: 'Asia/Shanghai', offset: '+08:00' }) }
  const { deviceId } = new AppDeviceInfo(device, preferences)
  expect(deviceId).toMatch(/^[0-9a-f]{8}-([0-9a-f]{4}-){3}[0-9a-f]{12}$/)
  expect(new AppDeviceInfo(device, preferences).deviceId).toBe(deviceId)
  expect(new AppDeviceInfo(device, new FakePreferences()).deviceId).not.toBe(deviceId)
})

test('goes without what the device keeps to itself', async () => {
  const silent = new AppDeviceInfo({ facts: async () => fail(), timeZone: fail }, new FakePreferences())
  await silent.init()
  expect(silent).toMatchObject({ platform: 'android', model: '', timezone: 'UTC', timezoneOffset: '+00:00' })

  const open = new AppDeviceInfo({ facts: async () => facts, timeZone: fail }, new FakePreferences())
  await open.init()
  expect(open).toMatchObject({ platform: 'Android', platformVersion: '15', model: 'Pixel', timezone: 'UTC' })
})

test.each([
  ['{"account":false}', { account: false }],
  ['{"dictionary":false,"glossary":"yes","account":false}', { dictionary: false }],
  [
    '{"study_from_cloud":false,"default_tab_order":["mine",1]}',
    { studyFromCloud: false, defaultTabOrder: ['mine', '1'] },
  ],
  ['nothing', {}],
])('reads the switches %s as far as it can', async (text, change) => {
  const switches = new FeatureSwitchConfig(async () => text)
  const before = switches.state
  await switches.init()
  expect(switches.state).toEqual({ ...before, ...change })
})
