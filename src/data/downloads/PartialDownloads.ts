import type { Clock } from '#/base/Clock'
import { logError, logHandle } from '#/base/log'
import type { Outcome } from '#/base/Outcome'
import { countBytes } from '#/data/http/countBytes'
import type { ResultData } from '#/data/http/ResultData'
import { FileError } from '#/platform/FileError'
import type { Files } from '#/platform/Files'
import { isPage } from '#/platform/isPage'
import { tooSmall } from '#/platform/isValidFile'
import type { Preferences } from '#/platform/Preferences'
import { FileMetadata } from './FileMetadata'
import type { FileVersions } from './FileVersions'

/** The client of the API, which tells foreign hosts nothing of the learner. */
export interface Road {
  open(
    url: string,
    options?: {
      readonly method?: string
      readonly headers?: Readonly<Record<string, string>>
      readonly timeouts?: { readonly connectMs: number; readonly receiveMs: number }
      readonly signal?: AbortSignal
    },
  ): Promise<Outcome<Response, ResultData>>
}

/** What to do after an attempt: go on soon, begin anew soon, go on another day, or give the file up. */
type Failure = 'retry' | 'anew' | 'later' | 'never'

const retryPausesMs = [1000, 4000, 16_000]
const taskKey = 'download_task_'
const partOf = (path: string) => `${path}.part`

/**
 * Fetches files piece by piece. What has come lies in a ".part" file beside the place of the whole file; its address and
 * version lie in the preferences, so that a download also goes on after the app has ended.
 */
export class PartialDownloads {
  constructor(
    private readonly http: Road,
    private readonly files: Pick<Files, 'info' | 'append' | 'move' | 'remove'>,
    private readonly preferences: Pick<Preferences, 'get' | 'set' | 'remove' | 'keys'>,
    private readonly versions: FileVersions,
    private readonly clock: Pick<Clock, 'wait'>,
  ) {}

  /** The places of those that were begun and are neither complete nor given up. */
  get unfinished(): string[] {
    const keys = this.preferences.keys().filter((key) => key.startsWith(taskKey))
    return keys.map((key) => key.slice(taskKey.length))
  }

  /** Where an unfinished download comes from. */
  getUrl(path: string): string | undefined {
    return this.preferences.get(taskKey + path)
  }

  /**
   * Puts the whole file in its place and answers with its version; an older file stays there until then. Nothing when it
   * can't be had now.
   *
   * @param onProgress gets a fraction from 0 to 1, if the server tells the size.
   */
  async download(url: string, path: string, onProgress: (fraction: number) => void): Promise<FileMetadata | undefined> {
    for (const pauseMs of [0, ...retryPausesMs]) {
      if (pauseMs > 0) await this.clock.wait(pauseMs)
      const abort = new AbortController()
      const isFirst = pauseMs === 0
      const result = await this.#attempt(url, path, isFirst, abort.signal, onProgress).catch((exception): Failure => {
        logHandle(exception, 'Download exception')
        return exception instanceof FileError && exception.code === 'full' ? 'never' : 'retry'
      })
      abort.abort() // what nobody reads would go on coming
      if (result instanceof FileMetadata) return result
      if (result === 'anew' || result === 'never') await this.forget(path)
      if (result === 'later' || result === 'never') return undefined
    }
    return undefined
  }

  /** Gives up what has come so far. */
  async forget(path: string) {
    this.preferences.remove(taskKey + path)
    this.versions.remove(partOf(path))
    await this.files.remove(partOf(path))
  }

  async #attempt(
    url: string,
    path: string,
    isFirst: boolean,
    signal: AbortSignal,
    onProgress: (fraction: number) => void,
  ): Promise<FileMetadata | Failure> {
    if (this.getUrl(path) !== url) await this.forget(path)
    this.preferences.set(taskKey + path, url)

    const part = partOf(path)
    const begun = this.versions.getFileMetadata(part)
    const size = begun?.versionKey ? ((await this.files.info(part))?.size ?? 0) : 0
    const headers: Record<string, string> = size > 0 ? { Range: `bytes=${size}-` } : {}
    // Some hosts refuse a whole request for this header, which looks like a lost network: the next attempt goes without.
    if (size > 0 && begun?.etag && isFirst) headers['If-Range'] = begun.etag

    const answer = await this.http.open(url, { headers, signal })
    if (!answer.ok) {
      const failure = readFailure(answer.error)
      return failure === 'never' && size > 0 ? 'anew' : failure // perhaps only the rest was refused
    }
    const response = answer.value
    const version = FileMetadata.fromHeaders(response.headers)
    const isRest = response.status === 206
    if (isPage(response)) return 'later'
    if (isRest && version.versionKey !== begun?.versionKey) return 'anew'
    if (!isRest) {
      await this.files.remove(part)
      this.versions.saveFileMetadata(part, version)
    }
    const newSize = await this.#append(part, response, isRest ? size : 0, onProgress)
    if (newSize <= tooSmall) return 'never'
    if ((await this.files.info(part))?.size !== newSize) return 'anew' // not all of it was written
    await this.files.move(part, path)
    await this.forget(path)
    return version
  }

  /** @returns how large the part has to be by then. */
  async #append(part: string, response: Response, size: number, onProgress: (fraction: number) => void) {
    const total = size + Number(response.headers.get('content-length'))
    let received = size
    const count = countBytes((bytes) => {
      received = size + bytes
      if (received <= total) onProgress(received / total) // the total of a compressed file is too small
    })
    if (response.body) await this.files.append(part, response.body.pipeThrough(count))
    return received
  }
}

function readFailure({ failureKind, httpStatusCode = 0 }: ResultData): Failure {
  logError(`Download failed, Status: ${httpStatusCode || failureKind}`, { tag: 'FileDownloadManager' })
  if (failureKind === 'offlineBeforeRequest') return 'later'
  const isTooBusy = httpStatusCode === 408 || httpStatusCode === 429
  return httpStatusCode >= 400 && httpStatusCode < 500 && !isTooBusy ? 'never' : 'retry'
}
