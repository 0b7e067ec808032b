import type { Clock } from '#/base/Clock'
import { log, logHandle } from '#/base/log'
import type { Off } from '#/base/Store'
import { generateCacheFilePath } from '#/platform/cachePaths'
import type { NetworkKind } from '#/platform/Device'
import type { Files } from '#/platform/Files'
import { isPage } from '#/platform/isPage'
import { isValidFile } from '#/platform/isValidFile'
import type { Preferences } from '#/platform/Preferences'
import { FileMetadata } from './FileMetadata'
import { FileVersions } from './FileVersions'
import { PartialDownloads, type Road } from './PartialDownloads'

interface App {
  readonly http: Road
  readonly files: Pick<Files, 'info' | 'append' | 'move' | 'remove'>
  readonly preferences: Preferences
  readonly clock: Pick<Clock, 'wait'>
  readonly network: { onNetwork(listener: (network: NetworkKind) => void): Off }
  /** Where the files without a host of their own lie. */
  readonly config: { readonly serverConfig: { readonly audioUrl: string } }
}

export interface DownloadOptions {
  /** Where the file shall lie; made from its address when absent. */
  readonly savePath?: string
  readonly cacheDirectory?: string
  /** Gets a fraction from 0 to 1, if the server tells the size. */
  readonly onProgress?: (fraction: number) => void
}

export interface LocalFile {
  readonly path: string
  /** False when the phone already had this version. */
  readonly isUpdated: boolean
}

interface Running {
  readonly listeners: Set<(fraction: number) => void>
  readonly isDone: Promise<boolean>
}

/** A file that the phone has already doesn't wait longer for the answer whether there is a newer one. */
const versionTimeouts = { connectMs: 3000, receiveMs: 2000 }

const tag = 'FileDownloadManager'

/** Brings files to the phone and keeps them as new as the server's. Downloads go on where they were interrupted. */
export class FileDownloadManager {
  readonly #versions: FileVersions
  readonly #partial: PartialDownloads
  readonly #running = new Map<string, Running>()
  #isInitialized = false

  /** @param exclusively does the work while no other tab does any of this name. */
  constructor(
    private readonly app: App,
    private readonly exclusively = (name: string, work: () => Promise<boolean>): Promise<boolean> =>
      navigator.locks.request(name, work),
  ) {
    const { http, files, preferences, clock } = app
    this.#versions = new FileVersions(preferences)
    this.#partial = new PartialDownloads(http, files, preferences, this.#versions, clock)
  }

  /** Goes on with what the last run of the app left unfinished, now and whenever the network comes back. */
  initialize() {
    if (this.#isInitialized) return
    this.#isInitialized = true
    this.app.network.onNetwork((network) => {
      if (network !== 'none') void this.#resumeUnfinishedTasks()
    })
    void this.#resumeUnfinishedTasks()
  }

  /**
   * The path of the file as the server has it now, or nothing when it can't be had. A file that is on the phone already
   * is fetched again only when it has changed, or when its user found it damaged and called `deleteFile`.
   */
  async downloadFile(url: string, options: DownloadOptions = {}): Promise<string | undefined> {
    const path = options.savePath ?? generateCacheFilePath(url, options)
    const remote = await this.#getRemoteFileMetadata(url)
    if (await this.#isUpToDate(path, remote)) return path
    return (await this.#download(url, path, remote, options.onProgress)) ? path : undefined
  }

  /** The file at this path, brought up to date if possible. Nothing when there is none and it can't be had. */
  async getFilePath(url: string, path: string): Promise<LocalFile | undefined> {
    if (await isValidFile(this.app.files, path)) return { path, isUpdated: await this.checkForUpdate(url, path) }
    log(`File not found, downloading: ${this.describeResourceUrl(url)}`, { tag })
    return (await this.downloadFile(url, { savePath: path })) ? { path, isUpdated: true } : undefined
  }

  /** Whether there was a newer version, which now has taken the place of the old one. */
  async checkForUpdate(url: string, path: string): Promise<boolean> {
    if (!url) return false
    const remote = await this.#getRemoteFileMetadata(url)
    const local = this.getFileMetadata(path)
    const resource = this.describeResourceUrl(url)
    log(
      `[ArticleAudioRefresh] metadata resource=${resource} localVersion=${local?.versionKey || 'missing'} ` +
        `remoteVersion=${remote?.versionKey || 'missing'} ` +
        `decision=${remote?.differenceReason(local) ?? 'remote-metadata-unavailable'}`,
    )
    if (!remote?.isDifferentFrom(local)) return false
    const isDone = await this.#download(url, path, remote)
    log(`[ArticleAudioRefresh] download-${isDone ? 'complete' : 'failed'} resource=${resource} path=${path}`)
    return isDone
  }

  /** The version of a file on the phone. */
  getFileMetadata(path: string): FileMetadata | undefined {
    return this.#versions.getFileMetadata(path)
  }

  /** For a file that is no longer needed, or turned out to be damaged: the next download fetches it anew. */
  async deleteFile(path: string): Promise<void> {
    await this.#partial.forget(path)
    await this.app.files.remove(path)
    this.#versions.remove(path)
  }

  buildFullDownloadUrl(url: string): string {
    if (/^https?:\/\//.test(url)) return url
    return `${this.app.config.serverConfig.audioUrl}${url.startsWith('/') ? '' : '/'}${url}`
  }

  /** For the log: addresses may carry a key in their query. */
  describeResourceUrl(url: string): string {
    try {
      const { origin, pathname } = new URL(this.buildFullDownloadUrl(url))
      return origin + pathname
    } catch {
      return '<invalid-resource-url>'
    }
  }

  /** Everyone who asks for the same file meanwhile shares the download. */
  #download(
    url: string,
    path: string,
    remote: FileMetadata | undefined,
    onProgress: (fraction: number) => void = () => {},
  ): Promise<boolean> {
    const address = this.buildFullDownloadUrl(url)
    const key = `${path} ${address}`
    const running = this.#running.get(key)
    running?.listeners.add(onProgress)
    if (running) return running.isDone

    const listeners = new Set([onProgress])
    const download = async () => {
      if (await this.#isUpToDate(path, remote)) return true // another tab has fetched it meanwhile
      const version = await this.#partial.download(address, path, (fraction) => {
        for (const listener of listeners) listener(fraction)
      })
      // Some servers tag what they compress differently, so the answer to the same question as next time counts.
      if (version) this.#versions.saveFileMetadata(path, remote ?? version)
      return version !== undefined
    }
    const isDone = this.exclusively(`download ${path}`, download).finally(() => this.#running.delete(key))
    this.#running.set(key, { listeners, isDone })
    return isDone
  }

  async #isUpToDate(path: string, remote: FileMetadata | undefined): Promise<boolean> {
    return (await isValidFile(this.app.files, path)) && !remote?.isDifferentFrom(this.getFileMetadata(path))
  }

  async #getRemoteFileMetadata(url: string): Promise<FileMetadata | undefined> {
    const options = { method: 'HEAD', timeouts: versionTimeouts }
    const answer = await this.app.http.open(this.buildFullDownloadUrl(url), options)
    return answer.ok && !isPage(answer.value) ? FileMetadata.fromHeaders(answer.value.headers) : undefined
  }

  /** A newer version of a file in use waits until somebody asks for it, who then learns of the change. */
  async #resumeUnfinishedTasks() {
    for (const path of this.#partial.unfinished)
      try {
        const url = this.#partial.getUrl(path) // none if somebody has asked for it and got it meanwhile
        if (!url || (await isValidFile(this.app.files, path))) continue
        log(`恢复暂停的下载任务: ${path}`, { tag })
        await this.downloadFile(url, { savePath: path })
      } catch (exception) {
        logHandle(exception, '处理未完成下载任务失败', { tag })
      }
  }
}
