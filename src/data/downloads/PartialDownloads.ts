import type { Clock } from '#/base/Clock'
import { logError, logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import { aborted } from '#/base/timing/aborted'
import { isPassing } from '#/data/http/ApiFailure'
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

/**
 * Why a file can't be had. "unreached": there is no network, or nobody answers there now; another time the download goes
 * on where it stood. "refused": the server has no such file. "full": the phone has no room for it. "stopped": nobody wants
 * it any more.
 */
export type DownloadFailure = 'unreached' | 'refused' | 'full' | 'stopped'

/** What may go wrong with an attempt: whether another one helps soon, and whether what has come can be used for it. */
const faults = {
  lost: { isRetried: true, isKept: true, failure: 'unreached' },
  /** What came doesn't fit together. */
  mixed: { isRetried: true, isKept: false, failure: 'unreached' },
  offline: { isRetried: false, isKept: true, failure: 'unreached' },
  refused: { isRetried: false, isKept: false, failure: 'refused' },
  full: { isRetried: false, isKept: false, failure: 'full' },
} as const satisfies Record<string, { isRetried: boolean; isKept: boolean; failure: DownloadFailure }>

type Fault = keyof typeof faults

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
   * Puts the whole file in its place and answers with its version; an older file stays there until then.
   *
   * @param stop ends the download; what has come stays for the next time.
   * @param onProgress gets a fraction from 0 to 1, if the server tells the size.
   */
  async download(
    url: string,
    path: string,
    stop: AbortSignal,
    onProgress: (fraction: number) => void,
  ): Promise<Outcome<FileMetadata, DownloadFailure>> {
    let fault: Fault = 'lost'
    for (const pauseMs of [0, ...retryPausesMs]) {
      if (pauseMs > 0) await Promise.race([this.clock.wait(pauseMs), aborted(stop)])
      if (stop.aborted) break
      const attempt = new AbortController()
      const signal = AbortSignal.any([stop, attempt.signal])
      const result = await this.#attempt(url, path, pauseMs === 0, signal, onProgress).catch((exception): Fault => {
        logHandle(exception, 'Download exception')
        return exception instanceof FileError && exception.code === 'full' ? 'full' : 'lost'
      })
      attempt.abort() // what nobody reads would go on coming
      if (result instanceof FileMetadata) return success(result)
      if (stop.aborted) break
      fault = result
      if (!faults[fault].isKept) await this.forget(path)
      if (!faults[fault].isRetried) break
    }
    return refusal(stop.aborted ? 'stopped' : faults[fault].failure)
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
  ): Promise<FileMetadata | Fault> {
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
      const fault = readFault(answer.error)
      return fault === 'refused' && size > 0 ? 'mixed' : fault // perhaps only the rest was refused
    }
    const response = answer.value
    const version = FileMetadata.fromHeaders(response.headers)
    const isRest = response.status === 206
    if (isPage(response)) return 'offline' // that of a hotel
    if (isRest && version.versionKey !== begun?.versionKey) return 'mixed'
    if (!isRest) {
      await this.files.remove(part)
      this.versions.saveFileMetadata(part, version)
    }
    const newSize = await this.#append(part, response, isRest ? size : 0, onProgress)
    if (newSize <= tooSmall) return 'refused'
    if ((await this.files.info(part))?.size !== newSize) return 'mixed' // not all of it was written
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

function readFault(answer: ResultData): Fault {
  const { failureKind, httpStatusCode } = answer
  logError(`Download failed, Status: ${httpStatusCode || failureKind}`, { tag: 'FileDownloadManager' })
  if (failureKind === 'offlineBeforeRequest') return 'offline'
  return isPassing(answer) ? 'lost' : 'refused'
}
