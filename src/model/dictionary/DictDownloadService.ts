import { logHandle } from '#/base/log'
import { Store } from '#/base/Store'
import { inTurn } from '#/base/timing/inTurn'
import type { Sprintf, TextKey } from '#/i18n/AppLocalizations'
import type { Preferences } from '#/platform/Preferences'
import type { DictUpgrade, UpgradeResult } from './DictUpgrade'

interface State {
  readonly status: 'checking' | 'absent' | 'downloading' | 'downloaded'
  /** From 0 to 1. */
  readonly progress: number
}

interface App {
  /** Chooses the language of a new dictionary. */
  readonly settleLanguage: () => Promise<void>
  readonly upgrader: Pick<DictUpgrade, 'isDownloadedFull' | 'isFullWanted' | 'upgrade'>
  readonly remoteConfig: { pullRemoteConfigData(): Promise<void> }
  readonly preferences: Pick<Preferences, 'get' | 'set' | 'remove'>
  readonly device: { readonly network: string }
  readonly localizations: { readonly state: { readonly sprintf: Sprintf } }
  readonly showToast: (message: string) => void
}

/** There while a download that the learner asked for goes on, so that it outlives the app. */
const startedKey = 'dictionary_download_started'

const texts: Partial<Record<UpgradeResult, TextKey>> = {
  done: 'Dictionary updated successfully.',
  unchanged: 'Currently the latest version',
  failed: 'Dictionary update failed.',
}

/** The full dictionary as the learner sees it: to download, on its way, or there. */
export class DictDownloadService extends Store<State> {
  /** The upgrader refuses a second piece of work, and a learner who asked for a download must not be left without. */
  readonly #inTurn = inTurn()

  constructor(private readonly app: App) {
    super({ status: 'checking', progress: 0 })
  }

  /**
   * For each start of the app: goes on with an interrupted download, or keeps a full dictionary up to date. Whoever has
   * only the words that came with the app gets no more unasked, and mobile data is left alone.
   */
  async check(): Promise<void> {
    await this.#inTurn(this.app.settleLanguage)
    if (this.#isStarted) return this.startDownload()
    const isWanted = await this.app.upgrader.isFullWanted().catch(() => false) // in use by another tab
    if (isWanted && this.app.device.network !== 'mobile') await this.#upgrade()
  }

  /** The learner's own wish, so its end is told. A dictionary that is there already is brought up to date. */
  async startDownload(): Promise<void> {
    const { preferences, localizations, showToast } = this.app
    if (this.state.status === 'downloading') return
    if (this.state.status !== 'downloaded') this.update({ status: 'downloading', progress: 0 })
    preferences.set(startedKey, 'true')
    const text = texts[await this.#upgrade()]
    preferences.remove(startedKey)
    if (text) showToast(localizations.state.sprintf(text))
  }

  /** Looks again, as after a change of the dictionary's language. */
  async checkIsDownloaded(): Promise<void> {
    const status = await this.#readStatus()
    if (this.state.status !== 'downloading') this.update({ status })
  }

  protected override watched() {
    void (this.#isStarted ? this.startDownload() : this.checkIsDownloaded())
    return undefined
  }

  get #isStarted(): boolean {
    return this.app.preferences.get(startedKey) !== undefined
  }

  #upgrade(): Promise<UpgradeResult> {
    return this.#inTurn(async () => {
      await this.app.remoteConfig.pullRemoteConfigData()
      const result = await this.app.upgrader.upgrade((received, total) => {
        this.update({ status: 'downloading', progress: total > 0 ? received / total : 0 })
      })
      this.update({ status: await this.#readStatus() })
      return result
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
