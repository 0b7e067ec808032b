import type { Clock } from '#/base/Clock'
import { log, logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Off } from '#/base/Store'
import { generateCacheFilePath } from '#/platform/cachePaths'
import type { NetworkKind } from '#/platform/Device'
import type { Files } from '#/platform/Files'
import { isPage } from '#/platform/isPage'
import { isValidFile } from '#/platform/isValidFile'
import type { Preferences } from '#/platform/Preferences'
import { FileMetadata } from './FileMetadata'
import { FileVersions } from './FileVersions'
import { type DownloadFailure, PartialDownloads, type Road } from './PartialDownloads'
import { SharedDownload } from './SharedDownload'

export type { DownloadFailure }

interface App {
  readonly http: Road
  readonly files: Pick<Files, 'info' | 'append' | 'move' | 'remove'>
  readonly preferences: Preferences
  readonly clock: Pick<Clock, 'wait'>
  readonly device: { readonly network: NetworkKind }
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
  /** Breaks the download off, unless others want the file too. What has come stays for the next time. */
  readonly signal?: AbortSignal
}

export interface LocalFile {
  readonly path: string
  /** False when the phone already had this version. */
  readonly isUpdated: boolean
}

/** A file that the phone has already doesn't wait longer for the answer whether there is a newer one. */
const versionTimeouts = { connectMs: 3000, receiveMs: 2000 }

const tag = 'FileDownloadManager'

/** Brings files to the phone and keeps them as new as the server's. Downloads go on where they were interrupted. */
export class FileDownloadManager {
  readonly #versions: FileVersions
  readonly #partial: PartialDownloads
  readonly #running = new Map<string, SharedDownload>()
  /** Ends what goes on by itself. */
  #stopResuming = new AbortController()
  #isInitialized = false

  /** @param exclusively does the work while no other tab does any of this name. */
  constructor(
    private readonly app: App,
    private readonly exclusively: <Answer>(
      name: string,
      signal: AbortSignal,
      work: () => Promise<Answer>,
    ) => Promise<Answer> = (name, signal, work) => navigator.locks.request(name, { signal }, work),
  ) {
    const { http, files, preferences, clock } = app
    this.#versions = new FileVersions(preferences)
    this.#partial = new PartialDownloads(http, files, preferences, this.#versions, clock)
  }

  /**
   * Goes on with what the last run of the app left unfinished, now and whenever the network comes back. Nobody has asked
   * for it just now, so it may cost nothing: it waits for Wi-Fi.
   */
  initialize() {
    if (this.#isInitialized) return
    this.#isInitialized = true
    const follow = (network: NetworkKind) => {
      this.#stopResuming.abort()
      this.#stopResuming = new AbortController()
      if (network === 'wifi') void this.#resumeUnfinishedTasks(this.#stopResuming.signal)
    }
    this.app.network.onNetwork(follow)
    follow(this.app.device.network)
  }

  /**
   * The path of the file as the server has it now. A file that is on the phone already is fetched again only when it has
   * changed, or when its user found it damaged and called `remove`.
   */
  async downloadFile(url: string, options: DownloadOptions = {}): Promise<Outcome<string, DownloadFailure>> {
    const path = options.savePath ?? generateCacheFilePath(url, options)
    const remote = await this.#getRemoteFileMetadata(url)
    if (await this.#isUpToDate(path, remote)) return success(path)
    const failure = await this.#download(url, path, remote, options)
    return failure ? refusal(failure) : success(path)
  }

  /** The file at this path, brought up to date if possible. Nothing when there is none and it can't be had. */
  async getFilePath(url: string, path: string): Promise<LocalFile | undefined> {
    if (await isValidFile(this.app.files, path)) return { path, isUpdated: await this.checkForUpdate(url, path) }
    log(`File not found, downloading: ${this.describeResourceUrl(url)}`, { tag })
    return (await this.downloadFile(url, { savePath: path })).ok ? { path, isUpdated: true } : undefined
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
    const isDone = !(await this.#download(url, path, remote))
    log(`[ArticleAudioRefresh] download-${isDone ? 'complete' : 'failed'} resource=${resource} path=${path}`)
    return isDone
  }

  /** The version of a file on the phone. */
  getFileMetadata(path: string): FileMetadata | undefined {
    return this.#versions.getFileMetadata(path)
  }

  /**
   * Removes a file or a folder, also what is only on its way there. For what is no longer needed, and for a damaged file:
   * the next download fetches it anew.
   */
  async remove(path: string): Promise<void> {
    const isMeant = (other: string) => other === path || other.startsWith(`${path}/`)
    const running = [...this.#running.values()].filter((download) => isMeant(download.path))
    await Promise.all(running.map((download) => download.stop()))
    for (const unfinished of this.#partial.unfinished.filter(isMeant)) await this.#partial.forget(unfinished)
    await this.app.files.remove(path)
    for (const known of this.#versions.paths.filter(isMeant)) this.#versions.remove(known)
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

  /** Answers with nothing once the file is there. */
  #download(
    url: string,
    path: string,
    remote: FileMetadata | undefined,
    { onProgress, signal }: Pick<DownloadOptions, 'onProgress' | 'signal'> = {},
  ): Promise<DownloadFailure | undefined> {
    const address = this.buildFullDownloadUrl(url)
    const key = `${path} ${address}`
    const known = this.#running.get(key)
    if (known && !known.isStopped) return known.wait(onProgress, signal)

    const download = new SharedDownload(path, async (signal, onProgress) => {
      try {
        return await this.exclusively(`download ${path}`, signal, async () => {
          if (await this.#isUpToDate(path, remote)) return undefined // another tab has fetched it meanwhile
          const version = await this.#partial.download(address, path, signal, onProgress)
          // Some servers tag what they compress differently, so the answer to the same question as next time counts.
          if (version.ok) this.#versions.saveFileMetadata(path, remote ?? version.value)
          return version.ok ? undefined : version.error
        })
      } catch (exception) {
        if (signal.aborted) return 'stopped' // while another tab was at it
        throw exception
      } finally {
        if (this.#running.get(key) === download) this.#running.delete(key)
      }
    })
    this.#running.set(key, download)
    return download.wait(onProgress, signal)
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
  async #resumeUnfinishedTasks(signal: AbortSignal) {
    for (const path of this.#partial.unfinished)
      try {
        if (signal.aborted) return
        const url = this.#partial.getUrl(path) // none if somebody has asked for it and got it meanwhile
        if (!url || (await isValidFile(this.app.files, path))) continue
        log(`恢复暂停的下载任务: ${path}`, { tag })
        await this.downloadFile(url, { savePath: path, signal })
      } catch (exception) {
        logHandle(exception, '处理未完成下载任务失败', { tag })
      }
  }
}
