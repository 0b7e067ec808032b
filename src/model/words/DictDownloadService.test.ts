import { expect, test, vi } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { fillPlaceholders } from '#/i18n/sprintf'
import type { NetworkKind } from '#/platform/Device'
import { FakePreferences } from '#/platform/Preferences'
import { DictDownloadService } from './DictDownloadService'
import type { UpgradeOptions, UpgradeResult } from './DictUpgrade'

/** The app on a phone, with upgrades that end when the test says so. */
function start({
  isFull = false,
  network = 'wifi' as NetworkKind,
  preferences = new FakePreferences(),
  status = 'ready' as 'ready' | 'inUse',
} = {}) {
  const clock = new FakeClock()
  const toasts: string[] = []
  const pullRemoteConfigData = vi.fn(async () => {})
  const removeLeftovers = vi.fn(async () => {})
  const upgrades: (UpgradeOptions & { end: (result: UpgradeResult) => void })[] = []
  const listeners = new Set<(network: NetworkKind) => void>()
  const device = {
    network,
    onNetwork(listener: (network: NetworkKind) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  const databases = { open: async () => {}, state: { status } }
  const service = new DictDownloadService({
    databases,
    upgrader: {
      isDownloadedFull: async () => isFull,
      isFullWanted: async () => isFull,
      removeLeftovers,
      upgrade: (options) =>
        new Promise((end) => {
          upgrades.push({ ...options, end })
          options?.signal?.addEventListener('abort', () => end('stopped'))
        }),
    },
    remoteConfig: { pullRemoteConfigData },
    preferences,
    device,
    clock,
    localizations: { state: { sprintf: (key, ...values) => fillPlaceholders(key, values) } },
    showToast: (text) => toasts.push(text),
  })
  const changeNetwork = (network: NetworkKind) => {
    device.network = network
    for (const listener of [...listeners]) listener(network)
  }
  /** The next upgrade, as soon as it is asked for. */
  const next = async (count: number) => {
    await expect.poll(() => upgrades.length).toBe(count)
    return upgrades.at(-1) as (typeof upgrades)[number]
  }
  return { service, toasts, next, upgrades, preferences, pullRemoteConfigData, removeLeftovers, clock, changeNetwork }
}

test.each<[string, boolean, NetworkKind, number]>([
  ['only the words that came with the app', false, 'wifi', 0],
  ['the full dictionary', true, 'wifi', 1],
  ['the full dictionary, but mobile data only', true, 'mobile', 0],
  ['the full dictionary, but nobody knows over which network', true, 'other', 0],
])('at a start with %s it looks quietly for newer files: %s, %s, %i', async (_, isFull, network, count) => {
  const { service, next, upgrades, toasts, pullRemoteConfigData } = start({ isFull, network })
  const check = service.check()
  if (count > 0) (await next(1)).end('unreached')
  await check
  expect(pullRemoteConfigData).toHaveBeenCalledTimes(count) // it tells the newest versions
  expect([upgrades.length, toasts]).toEqual([count, []])
})

test('what nobody has asked for ends with the Wi-Fi', async () => {
  const { service, next, upgrades, toasts, changeNetwork, pullRemoteConfigData } = start({ isFull: true })
  const check = service.check()
  await next(1)
  changeNetwork('mobile')
  await check

  changeNetwork('wifi')
  pullRemoteConfigData.mockImplementation(async () => changeNetwork('mobile'))
  await service.check()
  expect([upgrades.length, toasts]).toEqual([1, []])
})

test('shows the download on its way, once, and then what came of it', async () => {
  const { service, next, upgrades, toasts } = start()
  await service.checkIsDownloaded()
  expect(service.state.status).toBe('absent')
  const running = service.startDownload()
  await service.startDownload()
  await service.checkIsDownloaded()
  expect(service.state).toEqual({ status: 'downloading', progress: 0 })
  const { onProgress, end } = await next(1)
  onProgress?.(0, 0)
  expect(service.state.progress).toBe(0)
  onProgress?.(30, 120)
  expect(service.state.progress).toBe(0.25)
  end('failed')
  await running
  expect([service.state.status, upgrades.length, toasts]).toEqual(['absent', 1, ['Dictionary update failed.']])
})

test('waits in a tunnel, and goes on with the network or after a while', async () => {
  const { service, next, toasts, clock, changeNetwork } = start()
  const running = service.startDownload()
  const first = await next(1)
  first.onProgress?.(30, 120)
  changeNetwork('none')
  first.end('unreached')
  await expect.poll(() => service.state).toEqual({ status: 'waiting', progress: 0.25 })

  changeNetwork('mobile')
  const second = await next(2)
  second.onProgress?.(0, 0)
  expect(service.state, 'nothing has come yet').toEqual({ status: 'waiting', progress: 0.25 })
  second.onProgress?.(31, 120)
  expect(service.state.status).toBe('downloading')
  second.end('unreached')

  await expect.poll(() => service.state.status).toBe('waiting')
  await clock.advance(30_000)
  ;(await next(3)).end('done')
  await running
  expect(toasts).toEqual(['Dictionary updated successfully.'])
})

test('goes on by itself with a download that the end of the app has interrupted, but not with a failed one', async () => {
  const { service, preferences, next } = start()
  void service.startDownload()
  await next(1)

  const second = start({ preferences })
  const check = second.service.check()
  ;(await second.next(1)).end('full')
  await check
  expect(second.toasts).toEqual(['This device has too little free storage. Free some up, then try again.'])

  const last = start({ preferences })
  await last.service.check()
  expect(last.upgrades).toEqual([])
})

test('a second tab neither starts nor ends a download, and leaves its files alone', async () => {
  const { service, preferences, next } = start()
  void service.startDownload()
  await next(1)
  const before = new Map(preferences.values)

  const second = start({ preferences, status: 'inUse' })
  await second.service.startDownload()
  await second.service.removeLeftovers()
  expect(second.toasts).toEqual(['Tavrino is open in another tab'])
  expect([second.upgrades, second.removeLeftovers.mock.calls]).toEqual([[], []])
  expect(preferences.values).toEqual(before)
})

test('can be stopped, also while it waits for the network', async () => {
  const { service, preferences, next, toasts, removeLeftovers } = start()
  for (const isWaiting of [false, true]) {
    const running = service.startDownload()
    const { end } = await next(isWaiting ? 2 : 1)
    if (isWaiting) {
      end('unreached')
      await expect.poll(() => service.state.status).toBe('waiting')
    }
    await service.removeLeftovers()
    expect(removeLeftovers, 'they are still needed').not.toHaveBeenCalled()
    await service.stop()
    await running
  }
  expect([service.state.status, toasts, preferences.keys()]).toEqual(['absent', [], []])
  await service.removeLeftovers()
  expect(removeLeftovers).toHaveBeenCalledOnce()
})
