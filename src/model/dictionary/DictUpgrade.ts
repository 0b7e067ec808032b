import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { Databases } from '#/data/databases/Databases'
import { supportedLanguages } from '#/data/databases/dictionary/supportedLanguages'
import type { LocalDatabases } from '#/data/databases/LocalDatabases'
import { FileDownloadManager } from '#/data/downloads/FileDownloadManager'
import type { Road } from '#/data/downloads/PartialDownloads'
import { HttpManager } from '#/data/http/HttpManager'
import { FileVersionInfo } from '#/model/config/FileVersionInfo'
import { RemoteConfig } from '#/model/config/RemoteConfig'
import { DictMode } from '#/model/profile/DictMode'
import { WordHistoryProvider } from '#/model/words/WordHistoryProvider'
import type { Remote } from '#/platform/remote'
import { ExtraWords } from './ExtraWords'

interface App {
  readonly tables: Pick<Remote<LocalDatabases>, 'dictSearchDB' | 'dictWordDB' | 'dictLanguageDB'>
  readonly dictionary: Pick<DictMode, 'dbLanguage' | 'setDbLanguage' | 'getDictFileVersionInfo'>
  readonly extraWords: Pick<ExtraWords, 'keep' | 'restore'>
  readonly downloads: Pick<FileDownloadManager, 'downloadFile' | 'deleteFile'>
  readonly http: Road
  /** Words may read differently from now on, and what the server tells depends on the language. */
  readonly changed: () => void
}

/** What came of it: nothing was to be done, or something else was going on. */
export type UpgradeResult = 'done' | 'unchanged' | 'failed' | 'busy'

/** Gets bytes; the total is 0 while nobody knows it. */
export type UpgradeProgress = (received: number, total: number) => void

interface DictionaryFile {
  getIsFull(): Promise<boolean>
  isUpgrade(remoteVersion: number): Promise<boolean>
  upgradeDB(version: number, sourcePath: string, isFull: boolean): Promise<void>
}

/** A file, and what the server offers in its place. */
interface Offer {
  readonly file: DictionaryFile
  readonly info: FileVersionInfo
}

/**
 * Fetches the dictionary's files. A few thousand words come with the app; what is downloaded is always the full edition.
 * Its files hold the same words, so they come together.
 */
export class DictUpgrade {
  static make = ({ get }: Services) =>
    new DictUpgrade({
      tables: get(Databases).tables,
      dictionary: get(DictMode),
      extraWords: get(ExtraWords),
      downloads: get(FileDownloadManager),
      http: get(HttpManager),
      changed() {
        void get(WordHistoryProvider).refreshItems()
        void get(RemoteConfig).pullRemoteConfigData()
      },
    })

  #isBusy = false

  constructor(private readonly app: App) {}

  /** Whether everything is on the phone that there is in this language. */
  async isDownloadedFull(): Promise<boolean> {
    for (const { file } of this.#getFiles()) if (!(await file.getIsFull())) return false
    return true
  }

  /** Whether the learner has fetched the full edition, also when a damaged file of it had to be replaced since. */
  async isFullWanted(): Promise<boolean> {
    const { dictSearchDB, dictWordDB } = this.app.tables
    return (await dictSearchDB.getIsFull()) || dictWordDB.getIsFull()
  }

  /** Brings every file to the full edition and its newest version. */
  upgrade(onProgress: UpgradeProgress = () => {}): Promise<UpgradeResult> {
    return this.#runAlone(async () => {
      await this.app.extraWords.restore() // the app may have ended in the middle of an installation
      const offers: Offer[] = []
      for (const { file, info } of this.#getFiles())
        if (info && (!(await file.getIsFull()) || (await file.isUpgrade(info.version)))) offers.push({ file, info })
      if (offers.length === 0) return 'unchanged'
      await this.#install(this.app.dictionary.dbLanguage, offers, onProgress)
      this.app.changed()
      return 'done'
    })
  }

  /** Changes the language of the dictionary, with a download if needed. After a failure the old language stays. */
  switchLanguageDict(language: string, onProgress: UpgradeProgress = () => {}): Promise<UpgradeResult> {
    return this.#runAlone(async () => {
      const { dictionary, tables } = this.app
      if (!(language in supportedLanguages)) return this.#speak('en_US')
      const { file, info } = this.#getLanguageFile(language)
      if (!info) return 'unchanged'
      const isNewer = await file.isUpgrade(info.version)
      if (!isNewer && language === dictionary.dbLanguage) return 'unchanged'
      if (isNewer || !(await tables.dictLanguageDB.isExistedDbFile(language, { needFull: true })))
        await this.#install(language, [{ file, info }], onProgress)
      return this.#speak(language)
    })
  }

  async #speak(language: string): Promise<UpgradeResult> {
    await this.app.dictionary.setDbLanguage(language)
    this.app.changed()
    return 'done'
  }

  async #runAlone(work: () => Promise<UpgradeResult>): Promise<UpgradeResult> {
    if (this.#isBusy) return 'busy'
    this.#isBusy = true
    try {
      return await work()
    } catch (exception) {
      logHandle(exception, 'dictionary upgrade failed')
      return 'failed'
    } finally {
      this.#isBusy = false
    }
  }

  /** In the order of their installation: should it end halfway, every word that is found can still be opened. */
  #getFiles(): { readonly file: DictionaryFile; readonly info: FileVersionInfo | null }[] {
    const { dictionary, tables } = this.app
    return [
      { file: tables.dictWordDB, info: dictionary.getDictFileVersionInfo('word') },
      this.#getLanguageFile(dictionary.dbLanguage),
      { file: tables.dictSearchDB, info: dictionary.getDictFileVersionInfo('search') },
    ]
  }

  #getLanguageFile(language: string) {
    const { dictLanguageDB } = this.app.tables
    const file: DictionaryFile = {
      getIsFull: () => dictLanguageDB.getIsFull(language),
      isUpgrade: (remoteVersion) => dictLanguageDB.isUpgrade(language, remoteVersion),
      upgradeDB: (version, sourcePath, isFull) => dictLanguageDB.upgradeDB(language, version, sourcePath, isFull),
    }
    return { file, info: this.app.dictionary.getDictFileVersionInfo('language', language) }
  }

  /** Nothing is replaced before all archives are there. */
  async #install(language: string, offers: readonly Offer[], onProgress: UpgradeProgress) {
    const { downloads, extraWords } = this.app
    onProgress(0, 0)
    const sizes = await Promise.all(offers.map(({ info }) => this.#getFileSize(FileVersionInfo.getFullUrl(info))))
    const total = sizes.reduce((sum, size) => sum + size, 0)
    let received = 0
    const archives: { file: DictionaryFile; version: number; path: string }[] = []
    for (const [index, { file, info }] of offers.entries()) {
      const url = FileVersionInfo.getFullUrl(info)
      const size = sizes[index] ?? 0
      const path = await downloads.downloadFile(url, {
        cacheDirectory: 'dictionary',
        onProgress: (fraction) => onProgress(received + fraction * size, total),
      })
      if (path === undefined) throw new Error(`Dictionary download or upgrade failed: ${url}`)
      archives.push({ file, version: info.version, path })
      received += size
      onProgress(received, total)
    }
    await extraWords.keep(language, async () => {
      for (const { file, version, path } of archives)
        try {
          await file.upgradeDB(version, path, true)
        } finally {
          await downloads.deleteFile(path) // no longer needed, or broken: then it has to be fetched anew
        }
    })
  }

  async #getFileSize(url: string): Promise<number> {
    const answer = await this.app.http.open(url, { method: 'HEAD' })
    return answer.ok ? Number(answer.value.headers.get('content-length')) : 0
  }
}
