import { readFileSync } from 'node:fs'
import { parse } from 'valibot'
import { describe, expect, test } from 'vitest'
import { appConfigInfoSchema, usualConfigInfo } from './AppConfigInfoData'
import { Feedback, feedbackSchema } from './Feedback'
import { FileVersionInfo, fileVersionInfoSchema } from './FileVersionInfo'

const site = { domain: '', origin: 'https://app.test' }
const read = (json: object) => parse(appConfigInfoSchema(site), { ...json })

test('a fresh installation knows where everything lies, on hosts of their own or on the own origin', () => {
  const { serverConfig, fileVersionInfo, ...rest } = usualConfigInfo(site)
  expect(rest).toEqual({
    userProtocolUrl: 'https://app.test/assets-host/user_protocol.html',
    privacyPolicyUrl: 'https://app.test/assets-host/privacy.html',
    appVersionInfo: null,
    feedBack: null,
  })
  expect(serverConfig).toMatchObject({ audioUrl: 'https://app.test/assets-host', supportAudioMaxLength: 10_485_760 })
  expect(Object.keys(fileVersionInfo.dictLanguageFile ?? {})).toEqual(['zh_CN', 'zh_TW'])
  expect(fileVersionInfo.dictSearchFile).toEqual({
    url: 'https://app.test/assets-host/dictionary/oskerinGa.base.202411081.db.zip',
    fullUrl: null,
    version: 3,
  })

  const apart = usualConfigInfo({ ...site, domain: 'example.com' })
  expect(apart.serverConfig.audioUrl).toBe('https://assets.example.com')
  expect(apart.privacyPolicyUrl).toBe('https://example.com/privacy.html')
})

test('the built-in configuration is readable and gives whole addresses', () => {
  const { code, result } = JSON.parse(readFileSync('public/assets/data/config.json', 'utf8'))
  const config = read(result)
  expect(code).toBe(200)
  expect(JSON.stringify(config)).not.toContain('"/')
  expect(config.serverConfig.audioUrl).toBe('https://app.test/assets-host')
})

test('completes addresses wherever they are, but leaves the routes of the app alone', () => {
  const config = read({
    serverConfig: { audioUrl: 'https://other.test', giftButtonUrl: '/myInvitation' },
    feedBack: [{ name: 'Talk', children: [{ name: 'Group', qr_url: '/assets-host/group.png' }] }],
  })
  expect(config.serverConfig).toMatchObject({ audioUrl: 'https://other.test', giftButtonUrl: '/myInvitation' })
  expect(config.feedBack?.[0]?.children?.[0]?.qrUrl).toBe('https://app.test/assets-host/group.png')
})

test.each([
  { serverConfig: {} },
  { serverConfig: { audioUrl: '/a', chunkSize: '20' } },
  { serverConfig: { audioUrl: '/a', youtubeUrlEnable: 1 } },
  { fileVersionInfo: { dictWordFile: 'words.zip' } },
  { fileVersionInfo: { dictLanguageFile: { ja: null } } },
  { feedBack: ['mail'] },
  { privacyPolicyUrl: 1 },
])('refuses %j as a whole', (json) => {
  expect(() => read(json)).toThrow('Invalid')
})

test('takes numbers and texts for each other where servers mix them up', () => {
  const { appVersionInfo } = read({ appVersionInfo: { buildNumber: 1180, upgradeType: '2', title: null } })
  expect(appVersionInfo).toMatchObject({ buildNumber: '1180', upgradeType: 2, title: null })
  expect([7, '7', '3a', null].map((version) => parse(fileVersionInfoSchema, { version }).version)).toEqual([7, 7, 0, 0])
})

test('has an address for the full archive also when there is only one', () => {
  const file = parse(fileVersionInfoSchema, { url: 'a.zip', fullUrl: '' })
  expect([file.fullUrl, FileVersionInfo.getFullUrl(file)]).toEqual(['', 'a.zip'])
})

describe('a contact channel', () => {
  test('reads what it can and leaves out the rest', () => {
    const channel = parse(feedbackSchema, {
      title: 'Chat',
      enabled: 'yes',
      order: 1.5,
      children: ['x', { name: 'Inner' }],
    })
    expect(channel).toMatchObject({ name: 'Chat', title: 'Chat', url: '', enabled: null, order: null })
    expect(channel.children?.map((child) => child.name)).toEqual(['Inner'])
  })

  test.each([
    [{ name: 'Any', qrUrl: 'https://qr.test' }, true, 'any'],
    [{ name: 'Any', url: 'https://link.test', type: 'WeChat ' }, true, 'wechat'],
    [{ name: 'Twitter', url: 'https://link.test', method: 'link_or_qr' }, true, 'x'],
    [{ name: 'Help  Centre!', url: 'https://link.test', type: ' ' }, false, 'help_centre_'],
    [{ name: 'Any', url: ' ', qrUrl: ' ', type: 'wechat' }, false, 'wechat'],
  ])('%o has something to show: %s; its kind is %s', (json, hasPayload, kind) => {
    const channel = parse(feedbackSchema, json)
    expect([Feedback.hasContactPayload(channel), Feedback.contactTypeOrName(channel)]).toEqual([hasPayload, kind])
  })
})
