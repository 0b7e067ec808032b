import { beforeEach, describe, expect, test } from 'vitest'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSecrets } from '#/platform/Secrets'
import { AppThemeModeUtils, AppThemeProvider } from './AppThemeProvider'
import { DevMode } from './DevMode'
import { DictMode } from './DictMode'
import { ProfileStore } from './ProfileStore'

let preferences: FakePreferences
let profile: ProfileStore
beforeEach(() => {
  preferences = new FakePreferences()
  profile = new ProfileStore(preferences, new FakeSecrets(), { domain: '', origin: 'https://app.test' })
})

describe('the dictionary', () => {
  const table = { ja: '日本語', zh_TW: '繁體中文', zh_CN: '简体中文' }

  test('offers those of its languages that the server has, in its own order', () => {
    expect(Object.entries(new DictMode(profile, table).getSupportedLanguages())).toEqual([
      ['zh_TW', '繁體中文'],
      ['zh_CN', '简体中文'],
    ])
  })

  test('finds the translations into the language that was chosen', async () => {
    const mode = new DictMode(profile, table)
    expect(mode.isSupportedLanguages).toBe(false)
    expect(mode.getDictFileVersionInfo('language')).toBeNull()
    await mode.setDbLanguage('zh_TW')
    expect(mode.isSupportedLanguages).toBe(true)
    expect(mode.getDictFileVersionInfo('language')?.url).toContain('zh-hant')
    expect(mode.getDictFileVersionInfo('language', 'zh_CN')?.url).toContain('zh-hans')
    expect(mode.getDictFileVersionInfo('search')?.version).toBe(3)
  })

  test('stores a choice only when it is a new one', async () => {
    const mode = new DictMode(profile, table)
    await mode.setDbLanguage('en_US')
    await mode.setPronunciationMode('female')
    expect(preferences.keys()).toEqual([])
    await mode.setPronunciationMode('male')
    expect(preferences.getJson('profile')).toMatchObject({
      dictModeProfile: { dbLanguage: 'en_US', pronunciationMode: 'male' },
    })
  })
})

describe('developer mode', () => {
  test.each([
    ['10.0.0.2:8080', 'https://10.0.0.2:8080/api', 'wss://10.0.0.2:8080/ws'],
    ['http://test.host/v2', 'http://test.host/v2', 'ws://test.host/ws'],
    ['https://test.host', 'https://test.host', 'wss://test.host/ws'],
    ['wss://test.host/socket', 'https://test.host/api', 'wss://test.host/socket'],
    ['  ', null, null],
  ])('reads the test server "%s" as an address for requests and one for the socket', async (server, base, socket) => {
    const mode = new DevMode(profile)
    await mode.setTestServer({ enable: true, server })
    expect(mode.testBaseUrl).toBeNull()
    await mode.setDevModeEnable(true)
    expect([mode.testBaseUrl, mode.testWSUrl]).toEqual([base, socket])
  })

  test('takes all switches with it, and forgets the test server', async () => {
    const mode = new DevMode(profile)
    await mode.setDevModeEnable(true)
    await mode.setTestServer({ enable: true, server: 'test.host' })
    await mode.setProxy('10.0.0.3', '8888', { enable: true })
    expect([mode.showFloatingButton, mode.proxy]).toEqual([true, 'PROXY 10.0.0.3:8888'])

    await mode.setDevModeEnable(false)
    expect([mode.showFloatingButton, mode.proxy, mode.testBaseUrl]).toEqual([false, null, null])
    await mode.setDevModeEnable(true)
    expect([mode.testServerEnable, mode.state.testServer, mode.proxy]).toEqual([false, null, 'PROXY 10.0.0.3:8888'])
  })

  test('leaves the switch of the proxy alone when only its address changes', async () => {
    const mode = new DevMode(profile)
    await mode.setDevModeEnable(true)
    await mode.setProxy('10.0.0.3', '8888', { enable: true })
    await mode.setProxy('10.0.0.3', ' ')
    expect([mode.proxyEnable, mode.proxy]).toEqual([true, null])
  })
})

describe('the look', () => {
  test.each([
    ['Dark', 'dark'],
    ['classic', 'classic'],
    ['toString', 'system'],
    [null, 'system'],
  ])('reads the stored %s as %s', (text, mode) => {
    expect(AppThemeModeUtils.fromString(text)).toBe(mode)
  })

  test('follows the profile, and tells of real changes only', async () => {
    const theme = new AppThemeProvider(profile, { isDark: false })
    const seen: string[] = []
    theme.subscribe(() => seen.push(theme.state.appThemeMode))
    await theme.setThemeModeEnum('classic')
    await theme.setThemeModeEnum('classic')
    await profile.change({ pushTagId: 'tag' })
    await profile.change({ themeMode: null })
    expect(seen).toEqual(['classic', 'system'])
  })
})
