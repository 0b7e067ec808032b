import { Clock } from '#/base/Clock'
import { logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { sendWithProgress } from '#/data/http/sendWithProgress'
import { Hosts } from '#/data/network/Hosts'
import { FileUploads } from '#/data/uploads/FileUploads'
import { type UploadCredential, UploadGateway, UploadRefused } from '#/data/uploads/UploadGateway'
import { AppConfig } from '#/model/config/AppConfig'
import type { ServerConfig } from '#/model/config/ServerConfig'
import { Files } from '#/platform/Files'
import { type R2UploadStatus, R2UploadTask } from './R2UploadTask'

export interface UploadFailure {
  /** "unreached": the same upload may succeed later, and goes on where it stopped. */
  readonly kind: 'unreached' | 'refused' | 'cancelled'
  readonly message: string
}

export interface UploadOptions {
  readonly type: 'article' | 'audio' | 'image' | 'video' | 'test'
  /** Sends parts of so many bytes, however small the file is. Otherwise the server decides about parts. */
  readonly chunkSize?: number
  /** Whether parts go one after the other, or some at once. */
  readonly chunkMode?: 'sequential' | 'concurrent'
  /** Comes with each piece that has left. */
  readonly onProgress?: (task: R2UploadTask) => void
  readonly onStatusChange?: (task: R2UploadTask, previous: R2UploadStatus) => void
  /** Ends the upload at once, for good: what has arrived of it is thrown away. */
  readonly signal?: AbortSignal
}

interface Config {
  readonly uploadBaseUrl: string
  readonly serverConfig: Pick<ServerConfig, 'chunkUploadThreshold' | 'chunkSize' | 'maxConcurrentChunks'>
}

/**
 * Puts files into the object storage, large ones in parts: what has arrived before a tunnel or a restart isn't sent again, and
 * a file that lies there already isn't sent at all.
 */
export class R2UploadService {
  static make = ({ get }: Services) =>
    new R2UploadService(get(FileUploads), get(Files), get(AppConfig), get(Clock), get(Hosts))

  constructor(
    private readonly uploads: Pick<FileUploads, 'getUploadCredential'>,
    private readonly files: Pick<Files, 'sha256'>,
    private readonly config: Config,
    private readonly clock: Pick<Clock, 'after' | 'wait'>,
    private readonly hosts: Pick<Hosts, 'of'>,
    private readonly send = sendWithProgress,
  ) {}

  /** Answers with the address of the stored file. */
  async uploadFile(file: File, options: UploadOptions): Promise<Outcome<string, UploadFailure>> {
    const { type, signal } = options
    try {
      const ending = /\.([^.]+)$/.exec(file.name)?.[1]?.toLowerCase() ?? ''
      const hash = await this.files.sha256(file, signal)
      const leave = await this.uploads.getUploadCredential(ending, hash, type, { showError: false, signal })
      signal?.throwIfAborted()
      if (!leave.ok) {
        const kind = leave.error.kind === 'unreached' ? 'unreached' : 'refused'
        return refusal({ kind, message: '获取上传凭证失败' })
      }
      const { exists, publicUrl, credential } = leave.value
      if (exists && publicUrl) return success(publicUrl)
      if (!credential) return refusal({ kind: 'refused', message: '上传凭证为空' })
      return success(await this.#execute(file, credential, options))
    } catch (exception) {
      if (signal?.aborted) return refusal({ kind: 'cancelled', message: '用户取消上传' })
      logHandle(exception, '上传失败')
      const kind = exception instanceof UploadRefused ? 'refused' : 'unreached'
      return refusal({ kind, message: exception instanceof Error ? exception.message : String(exception) })
    }
  }

  async #execute(file: File, credential: UploadCredential, options: UploadOptions): Promise<string> {
    const { uploadBaseUrl, serverConfig } = this.config
    const { clock, hosts, send } = this
    const gateway = new UploadGateway(credential.workerUrl ?? uploadBaseUrl, credential, { clock, hosts, send })
    const isWhole = options.chunkSize === undefined && file.size < serverConfig.chunkUploadThreshold
    const chunkSize = options.chunkSize ?? serverConfig.chunkSize
    const task = new R2UploadTask(file, isWhole ? Math.max(1, file.size) : chunkSize, options)
    try {
      const address = isWhole
        ? await this.#sendWhole(task, gateway, options)
        : await this.#sendParts(task, gateway, chunkSize, options)
      task.status = 'completed'
      return address
    } catch (exception) {
      task.status = 'failed'
      throw exception
    }
  }

  async #sendWhole(task: R2UploadTask, gateway: UploadGateway, { signal }: UploadOptions): Promise<string> {
    task.status = 'uploading'
    const address = await gateway.upload({ body: task.file, signal, onProgress: (bytes) => task.follow(0, bytes) })
    task.finish(0)
    return address
  }

  async #sendParts(task: R2UploadTask, gateway: UploadGateway, chunkSize: number, options: UploadOptions) {
    const { chunkMode = 'sequential', signal } = options
    task.status = 'initializing'
    const { uploadId, parts } = await gateway.start(chunkSize, signal)
    for (const number of parts) task.finish(number - 1)
    task.status = 'uploading'
    const left = task.chunks.flatMap(({ isUploaded }, index) => (isUploaded ? [] : [index]))
    // The first part that fails ends the others: the next attempt goes on with what has arrived.
    const life = new AbortController()
    const ended = signal ? AbortSignal.any([life.signal, signal]) : life.signal
    const sendNext = async () => {
      for (let index = left.shift(); index !== undefined; index = left.shift()) {
        const chunk = index
        const onProgress = (bytes: number) => task.follow(chunk, bytes)
        await gateway.sendPart(uploadId, chunk + 1, { body: task.cut(chunk), signal: ended, onProgress })
        task.finish(chunk)
      }
    }
    const lanes = chunkMode === 'concurrent' ? Math.max(1, this.config.serverConfig.maxConcurrentChunks) : 1
    try {
      await Promise.all(Array.from({ length: lanes }, sendNext))
      task.status = 'completing'
      return await gateway.complete(uploadId, task.chunks.length, signal)
    } catch (exception) {
      life.abort()
      if (signal?.aborted || exception instanceof UploadRefused)
        gateway.abort(uploadId).catch((exception) => logHandle(exception, 'The parts of an upload stay behind'))
      throw exception
    }
  }
}
