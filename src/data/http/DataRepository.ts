import type { Clock } from '#/base/Clock'
import { generateMd5 } from '#/base/digests'
import { isJsonObject, type JsonObject } from '#/base/json'
import { log, logDebug, logHandle, logWarning } from '#/base/log'
import { generateCacheFilePath } from '#/platform/cachePaths'
import type { Files } from '#/platform/Files'
import { isValidFile } from '#/platform/isValidFile'
import type { HttpManager } from './HttpManager'
import { type ResultData, readResultData } from './ResultData'

export interface DownloadOptions {
  /** Where the file shall lie; made from its address when absent. */
  readonly cacheFilePath?: string
  readonly fileMimeType?: string
  /** The total is -1 while nobody knows it. */
  readonly onReceiveProgress?: (received: number, total: number) => void
}

const attempts = 3
const attemptPauseMs = 1000

const fileName = (path: string) => path.slice(path.lastIndexOf('/') + 1)
const fileExtension = (name: string) => (name.includes('.') ? name.slice(name.lastIndexOf('.')) : '')

/** The calls of the API that belong to no feature: configuration, uploads, downloads. */
export class DataRepository {
  /** @param readAsset gives the text of one of the app's own files. */
  constructor(
    private readonly http: Pick<HttpManager, 'get' | 'post' | 'uploadFile' | 'downloadFile'>,
    private readonly files: Pick<Files, 'info' | 'read' | 'write' | 'move' | 'remove'>,
    private readonly clock: Pick<Clock, 'wait'>,
    private readonly readAsset: (path: string) => Promise<string>,
  ) {}

  /** The remote configuration. Who has no earlier answer gets the one that came with the app when there is no other. */
  async getAppConfigInfo({ hasEarlier = false } = {}): Promise<JsonObject | undefined> {
    const { result } = await this.http.get('/v5/app/config', { showError: false })
    if (isJsonObject(result) || hasEarlier) return isJsonObject(result) ? result : undefined
    try {
      const own = readResultData(JSON.parse(await this.readAsset('data/config.json')))?.result
      return isJsonObject(own) ? own : undefined
    } catch (exception) {
      logHandle(exception, `AppConfigInfoData error:${exception}`)
      return undefined
    }
  }

  /** @param status 1 when the app came to the front, 2 when it left. */
  recordAppStatus(status: number): Promise<ResultData> {
    return this.http.get('/v1/app/recordAppStatus', { params: { status }, showError: false })
  }

  /** The leave to put a file into the object storage. */
  async getUploadCredential(fileExt: string, hash: string, type: string): Promise<JsonObject | undefined> {
    const { result } = await this.http.post('/v1/app/upload/credential', { params: { type, fileExt, hash } })
    return isJsonObject(result) ? result : undefined
  }

  /** @param source one of the app's own files by its path, or one at hand. So it is for the other uploads. */
  async uploadFile(source: string | File): Promise<ResultData> {
    const file = await this.#open(source)
    const name = `/${file.name}` // the server stores it under this name, slash included
    logDebug(`uploadFile----filePath:${file.name},fileName:${name}`)
    const form = new FormData()
    form.append('file', file, name)
    return this.http.uploadFile('/v1/upload', form)
  }

  async uploadImage(source: string | File, { showError = true } = {}): Promise<ResultData> {
    const file = await this.#open(source)
    log(`uploadImage----extension:${fileExtension(file.name).toLowerCase()},startBytes:0`)
    return this.http.uploadFile('/v1/app/image/upload', wholeFile(file, file.name), { showError })
  }

  async uploadRecording(source: string | File): Promise<ResultData> {
    const file = await this.#open(source)
    const name = generateMd5(file.name) + fileExtension(file.name)
    log(`uploadRecording----filePath:${file.name},fileName:${name},startBytes:0`)
    return this.http.uploadFile('/v1/app/recording/upload', wholeFile(file, name))
  }

  /** The path of the file, or nothing when three attempts failed. An older file stays until the new one is complete. */
  async downloadFile(url: string, options: DownloadOptions = {}): Promise<string | undefined> {
    const path = options.cacheFilePath ?? generateCacheFilePath(url, options)
    for (let attempt = 1; ; attempt++) {
      if (await this.#download(url, path, options)) return path
      if (attempt === attempts) return undefined
      logWarning(`Download attempt ${attempt} failed, retrying...`)
      await this.clock.wait(attemptPauseMs)
    }
  }

  async #download(url: string, path: string, { onReceiveProgress }: DownloadOptions): Promise<boolean> {
    const scratch = `${path}.temp`
    const { code } = await this.http.downloadFile(url, (body) => this.files.write(scratch, body), onReceiveProgress)
    try {
      if (code === 200 && (await isValidFile(this.files, scratch))) {
        await this.files.move(scratch, path)
        return true
      }
    } catch (exception) {
      logHandle(exception, 'Error renaming temporary file to final file')
    }
    await this.files.remove(scratch).catch((exception) => logHandle(exception, 'Error deleting download scratch file'))
    return false
  }

  async #open(source: string | File): Promise<File> {
    return typeof source === 'string' ? new File([await this.files.read(source)], fileName(source)) : source
  }
}

function wholeFile(file: File, name: string): FormData {
  const form = new FormData()
  form.append('file', file, name)
  form.append('startBytes', '0')
  return form
}
