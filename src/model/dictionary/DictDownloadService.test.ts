import { expect, test, vi } from 'vitest'
import { fillPlaceholders } from '#/i18n/sprintf'
import { FakePreferences } from '#/platform/Preferences'
import { DictDownloadService } from './DictDownloadService'
import type { UpgradeProgress, UpgradeResult } from './DictUpgrade'

/** The app on a phone, with an upgrade that ends when the test says so, or fails at once. */
function start({
  isFull = false,
  network = 'wifi',
  preferences = new FakePreferences(),
  isOffline = false,
  settleLanguage = async () => {},
} = {}) {
  const toasts: string[] = []
  const pullRemoteConfigData = vi.fn(async () => {})
  const upgrades: { onProgress?: UpgradeProgress; end: (result: UpgradeResult) => void }[] = []
  const service = new DictDownloadService({
    settleLanguage,
    upgrader: {
      isDownloadedFull: async () => isFull,
      isFullWanted: async () => isFull,
      upgrade: (onProgress) =>
        new Promise((end) => {
          upgrades.push({ onProgress, end })
          if (isOffline) end('failed')
        }),
    },
    remoteConfig: { pullRemoteConfigData },
    preferences,
    device: { network },
    localizations: { state: { sprintf: (key, ...values) => fillPlaceholders(key, values) } },
    showToast: (text) => toasts.push(text),
  })
  return { service, toasts, upgrades, preferences, pullRemoteConfigData }
}

test.each([
  ['only the words that came with the app', { isFull: false }, 0],
  ['the full dictionary', { isFull: true }, 1],
  ['the full dictionary, but mobile data only', { isFull: true, network: 'mobile' }, 0],
])('at a start with %s it looks quietly for newer files: %o, %i', async (_, phone, count) => {
  const { service, upgrades, toasts, pullRemoteConfigData } = start({ ...phone, isOffline: true })
  await service.check()
  expect(pullRemoteConfigData).toHaveBeenCalledTimes(count) // it tells the newest versions
  expect([upgrades.length, toasts]).toEqual([count, []])
})

test('shows the download on its way, once, and then what came of it', async () => {
  const { service, upgrades, toasts } = start()
  await service.checkIsDownloaded()
  expect(service.state.status).toBe('absent')
  const running = service.startDownload()
  await service.startDownload()
  await service.checkIsDownloaded()
  expect(service.state).toEqual({ status: 'downloading', progress: 0 })
  upgrades[0]?.onProgress?.(0, 0)
  expect(service.state.progress).toBe(0)
  upgrades[0]?.onProgress?.(30, 120)
  expect(service.state.progress).toBe(0.25)
  upgrades[0]?.end('failed')
  await running
  expect([service.state.status, upgrades.length, toasts]).toEqual(['absent', 1, ['Dictionary update failed.']])
})

test('a download that is asked for while the first language is still on its way comes after it', async () => {
  let settle = () => {}
  const { service, upgrades } = start({ settleLanguage: () => new Promise((done) => (settle = done)) })
  void service.check()
  void service.startDownload()
  await expect.poll(() => service.state.status).toBe('downloading')
  expect(upgrades).toEqual([])
  settle()
  await expect.poll(() => upgrades.length).toBe(1)
})

test('goes on by itself with a download that the end of the app has interrupted, but not with a failed one', async () => {
  const { service, preferences, upgrades } = start()
  void service.startDownload()
  await expect.poll(() => upgrades.length).toBe(1)

  const next = start({ preferences })
  next.service.subscribe(() => {})
  await expect.poll(() => next.upgrades.length).toBe(1)
  next.upgrades[0]?.end('failed')
  await expect.poll(() => next.toasts).toEqual(['Dictionary update failed.'])

  const last = start({ preferences })
  await last.service.check()
  expect(last.upgrades).toEqual([])
})
