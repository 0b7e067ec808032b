import type { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import { Store } from '#/base/Store'
import { inTurn } from '#/base/timing/inTurn'
import type { Databases } from '#/data/databases/Databases'
import type { Sprintf, TextKey } from '#/i18n/AppLocalizations'
import type { Device } from '#/platform/Device'
import type { Preferences } from '#/platform/Preferences'
import { waitForNetwork } from '#/platform/waitForNetwork'
import { advice, type DictUpgrade, type UpgradeResult } from './DictUpgrade'

interface State {
  /** "waiting": the download goes on as soon as the network does. */
  readonly status: 'checking' | 'absent' | 'downloading' | 'waiting' | 'downloaded'
  /** From 0 to 1. */
  readonly progress: number
}

interface App {
  readonly databases: Pick<Databases, 'open' | 'state'>
  readonly upgrader: Pick<DictUpgrade, 'isDownloadedFull' | 'isFullWanted' | 'upgrade' | 'removeLeftovers'>
  readonly remoteConfig: { pullRemoteConfigData(): Promise<void> }
  readonly preferences: Pick<Preferences, 'get' | 'set' | 'remove'>
  readonly device: Pick<Device, 'network' | 'onNetwork'>
  readonly clock: Pick<Clock, 'after'>
  readonly localizations: { readonly state: { readonly sprintf: Sprintf } }
  readonly showToast: (message: string) => void
}

/** There while a download that the learner asked for goes on, so that it outlives the app. */
const startedKey = 'dictionary_download_started'

const texts: Partial<Record<UpgradeResult, TextKey>> = {
  ...advice,
  done: 'Dictionary updated successfully.',
  unchanged: 'Currently the latest version',
  failed: 'Dictionary update failed.',
}

/** The full dictionary as the learner sees it: to download, on its way, or there. */
export class DictDownloadService extends Store<State> {
  /** The upgrader refuses a second piece of work, and a learner who asked for a download must not be left without. */
  readonly #inTurn = inTurn()
  #stop = new AbortController()

  constructor(private readonly app: App) {
    super({ status: 'checking', progress: 0 })
  }

  /**
   * For each time that this tab gets the databases: goes on with an interrupted download, or keeps a full dictionary up to
   * date. Whoever has only the words that came with the app gets no more unasked, and only Wi-Fi is used unasked.
   */
  async check(): Promise<void> {
    const { upgrader, device, preferences } = this.app
    if (preferences.get(startedKey) !== undefined) return this.startDownload()
    if (device.network !== 'wifi' || !(await upgrader.isFullWanted())) return
    await this.#run(async (signal) => {
      if (device.network !== 'wifi') return 'stopped' // the configuration may have been long in coming
      const off = device.onNetwork((network) => network !== 'wifi' && this.#stop.abort())
      return this.#upgrade(signal).finally(off)
    })
  }

  /**
   * The learner's own wish, so its end is told. It goes on through tunnels and after the end of the app. A dictionary that
   * is there already is brought up to date.
   */
  async startDownload(): Promise<void> {
    const { databases, device, clock, preferences, localizations, showToast } = this.app
    if (this.#isRunning) return
    if (this.state.status !== 'downloaded') this.update({ status: 'downloading', progress: 0 })
    await databases.open()
    const result = await this.#run(async (signal) => {
      if (databases.state.status === 'inUse') return 'inUse'
      preferences.set(startedKey, 'true')
      for (;;) {
        const result = await this.#upgrade(signal)
        if (result !== 'unreached' && result !== 'busy') return result
        this.update({ status: 'waiting' })
        await waitForNetwork(device, clock, signal)
      }
    })
    // With the databases, the download belongs to the other tab.
    if (result !== 'inUse') preferences.remove(startedKey)
    const text = texts[result]
    if (text) showToast(localizations.state.sprintf(text))
  }

  /** Looks again, as after a change of the dictionary's language. */
  async checkIsDownloaded(): Promise<void> {
    const status = await this.#readStatus()
    if (!this.#isRunning) this.update({ status })
  }

  /** Ends a running download, as before a reset. */
  async stop(): Promise<void> {
    this.#stop.abort()
    await this.#inTurn(async () => {})
  }

  /** Removes what interrupted downloads have left. One that goes on keeps its files, also that of another tab. */
  async removeLeftovers(): Promise<void> {
    const { databases, upgrader } = this.app
    await databases.open()
    if (databases.state.status !== 'inUse' && !this.#isRunning) await this.#inTurn(() => upgrader.removeLeftovers())
  }

  protected override watched() {
    void this.checkIsDownloaded()
    return undefined
  }

  get #isRunning(): boolean {
    return this.state.status === 'downloading' || this.state.status === 'waiting'
  }

  #run(work: (signal: AbortSignal) => Promise<UpgradeResult>): Promise<UpgradeResult> {
    return this.#inTurn(async () => {
      this.#stop = new AbortController()
      await this.app.remoteConfig.pullRemoteConfigData()
      const result = await work(this.#stop.signal)
      this.update({ status: await this.#readStatus() })
      return result
    })
  }

  async #upgrade(signal: AbortSignal): Promise<UpgradeResult> {
    if (signal.aborted) return 'stopped'
    return this.app.upgrader.upgrade({
      signal,
      onProgress: (received, total) => {
        if (received > 0 && total > 0) this.update({ status: 'downloading', progress: received / total })
      },
    })
  }

  async #readStatus(): Promise<State['status']> {
    try {
      return (await this.app.upgrader.isDownloadedFull()) ? 'downloaded' : 'absent'
    } catch (exception) {
      logHandle(exception, 'The dictionary can not be looked at')
      return 'absent'
    }
  }
}
