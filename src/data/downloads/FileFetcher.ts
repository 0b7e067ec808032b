import { Clock } from '#/base/Clock'
import { logHandle, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { HttpManager } from '#/data/http/HttpManager'
import { generateCacheFilePath } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import { isValidFile } from '#/platform/isValidFile'

export interface FetchOptions {
  /** Where the file shall lie; made from its address when absent. */
  readonly cacheFilePath?: string
  readonly fileMimeType?: string
  /** The total is -1 while nobody knows it. */
  readonly onReceiveProgress?: (received: number, total: number) => void
}

const attempts = 3
const attemptPauseMs = 1000

/** Fetches a small file in one go, such as the sound of a word. For large ones see `FileDownloadManager`. */
export class FileFetcher {
  static make = ({ get }: Services) => new FileFetcher(get(HttpManager), get(Files), get(Clock))

  constructor(
    private readonly http: Pick<HttpManager, 'downloadFile'>,
    private readonly files: Pick<Files, 'info' | 'write' | 'move' | 'remove'>,
    private readonly clock: Pick<Clock, 'wait'>,
  ) {}

  /** The path of the file, or nothing when three attempts failed, or one without a network. An older file stays until the new one is complete. */
  async downloadFile(url: string, options: FetchOptions = {}): Promise<string | undefined> {
    const path = options.cacheFilePath ?? generateCacheFilePath(url, options)
    for (let attempt = 1; ; attempt++) {
      const result = await this.#download(url, path, options)
      if (result === 'there') return path
      if (result === 'offline' || attempt === attempts) return undefined
      logWarning(`Download attempt ${attempt} failed, retrying...`)
      await this.clock.wait(attemptPauseMs)
    }
  }

  async #download(url: string, path: string, { onReceiveProgress }: FetchOptions) {
    const scratch = `${path}.temp`
    const { code, failureKind } = await this.http.downloadFile(
      url,
      (body) => this.files.write(scratch, body),
      onReceiveProgress,
    )
    try {
      if (code === 200 && (await isValidFile(this.files, scratch))) {
        await this.files.move(scratch, path)
        return 'there'
      }
    } catch (exception) {
      logHandle(exception, 'Error renaming temporary file to final file')
    }
    await this.files.remove(scratch).catch((exception) => logHandle(exception, 'Error deleting download scratch file'))
    return failureKind === 'offlineBeforeRequest' ? 'offline' : 'lost'
  }
}
