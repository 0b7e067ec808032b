/*
 * Sends one chosen file into the storage, either at once or through the upload queue, and writes
 * each step to the log. The direct way keeps its progress, status and result in the store's state
 * for the page to show. The queued way reports to the log alone and leaves the state as it is. A
 * file must be chosen first; without one, both ways return without doing anything.
 */
import { formatFileSize } from '#/base/fileSizes'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { AppConfig } from '#/model/config/AppConfig'
import type { ServerConfig } from '#/model/config/ServerConfig'
import { R2UploadQueueManager } from '#/model/uploads/R2UploadQueueManager'
import { R2UploadService, type UploadOptions } from '#/model/uploads/R2UploadService'
import type { R2UploadStatus, R2UploadTask } from '#/model/uploads/R2UploadTask'
import type { TestLog } from './TestLog'

/**
 * The list exists at run time, and the type is derived from it, so a new kind of file is added in
 * this one place.
 */
export const fileTypes = ['audio', 'image', 'video', 'test'] as const
export type FileType = (typeof fileTypes)[number]

/**
 * The URL and the error message are both cleared when a file is chosen and when an upload starts,
 * so the result of an earlier attempt does not linger beside a new one.
 */
interface State {
  readonly file?: File
  readonly type: FileType
  readonly statusText: string
  /** From 0 to 1. */
  readonly progress: number
  readonly isUploading: boolean
  readonly uploadedUrl?: string
  readonly errorMessage?: string
}

/**
 * Narrowed to the members that are used, so a plain object can stand in for the services.
 */
interface App {
  readonly uploads: Pick<R2UploadService, 'uploadFile'>
  readonly queue: Pick<R2UploadQueueManager, 'add'>
  readonly config: { readonly serverConfig: Pick<ServerConfig, 'chunkUploadThreshold' | 'chunkSize'> }
  readonly log: (...lines: readonly string[]) => void
}

/**
 * Exhaustive by its type: a status added to R2UploadStatus fails the type check until it has a
 * text here.
 */
const statusTexts: Readonly<Record<R2UploadStatus, string>> = {
  pending: '等待上传',
  initializing: '初始化分片上传...',
  uploading: '上传中...',
  completing: '完成上传...',
  completed: '上传完成',
  failed: '上传失败',
}

/** One file of the developer's choice on its way into the storage, at once or in its turn. */
export class TestUpload extends Store<State> {
  static open = ({ get }: Services, { add: log }: TestLog) =>
    new TestUpload({ uploads: get(R2UploadService), queue: get(R2UploadQueueManager), config: get(AppConfig), log })

  /**
   * Replaced at each start, because an aborted controller stays aborted and would cancel the next
   * upload at once.
   */
  #life = new AbortController()

  constructor(private readonly app: App) {
    super({ type: 'audio', statusText: '请选择文件', progress: 0, isUploading: false })
  }

  /** How the server wants a file of this size. */
  wayOf({ size }: File): string {
    // The threshold itself already belongs to the parts: a file of exactly that size is sent in
    // chunks.
    return size < this.app.config.serverConfig.chunkUploadThreshold ? '直接上传' : '分片上传'
  }

  choose(file: File) {
    const { log, config } = this.app
    this.update({ file, uploadedUrl: undefined, errorMessage: undefined, progress: 0, statusText: '已选择文件' })
    // Rounded up, since the rest needs a part of its own: 2,500,000 bytes in parts of 1,000,000
    // make 3. The number is used for the log alone.
    const count = Math.ceil(file.size / config.serverConfig.chunkSize)
    const parts = this.wayOf(file) === '分片上传' ? ` (${count} 个分片)` : ''
    log(`选择文件: ${file.name}`, `文件大小: ${formatFileSize(file.size)}`, `上传方式: ${this.wayOf(file)}${parts}`)
  }

  setType(type: FileType) {
    this.update({ type })
  }

  async startUpload() {
    const { uploads, log } = this.app
    const { file, type, isUploading } = this.state
    // The flag is set before the first await, so a second call made meanwhile stops here.
    if (!file || isUploading) return
    this.#life = new AbortController()
    this.update({ uploadedUrl: undefined, errorMessage: undefined, progress: 0 })
    this.update({ isUploading: true, statusText: '准备上传...' })
    log('开始上传 (立即执行)...')
    const answer = await uploads.uploadFile(file, {
      type,
      signal: this.#life.signal,
      // Progress and status changes both write statusText; whichever comes last is what the page
      // shows.
      onProgress: (task) => this.#follow(task),
      onStatusChange: ({ status }, previous) => {
        log(`状态: ${previous} -> ${status}`)
        this.update({ statusText: statusTexts[status] })
      },
    })
    // A refused upload arrives as a value, not as an exception. Its progress stays where it
    // stopped, while success sets it to 1.
    if (answer.ok) {
      this.update({ isUploading: false, uploadedUrl: answer.value, statusText: '上传完成', progress: 1 })
      log('上传成功!', `URL: ${answer.value}`)
    } else {
      this.update({ isUploading: false, errorMessage: answer.error.message, statusText: '上传失败' })
      log(`上传失败: ${answer.error.message}`)
    }
  }

  cancelUpload() {
    // Aborts the direct upload. The flag isUploading is left to startUpload, which resets it once
    // uploadFile has answered, so no new upload begins before the old one has ended.
    this.#life.abort()
    this.app.log('用户取消上传')
    this.update({ statusText: '已取消', progress: 0 })
  }

  /** It goes when all that were added before are through. The log tells of it. */
  addToQueue() {
    const { uploads, queue, log } = this.app
    const { file, type } = this.state
    if (!file) return
    log('添加到队列...')
    // Carries no signal, so cancelUpload has no hold on a queued file.
    const options: UploadOptions = {
      type,
      onProgress: ({ progress }) => log(`队列任务进度: ${(progress * 100).toFixed(1)}%`),
      onStatusChange: ({ status }, previous) => log(`队列任务状态: ${previous} -> ${status}`),
    }
    // A function is handed over, not a running upload: sending starts when the queue calls it.
    // File and type were read above, so a later choice on the page does not change what is queued.
    queue.add(() => uploads.uploadFile(file, options))
    log('已加入队列')
  }

  /**
   * Counts parts only when there are several: 3 of 10 reads 3/10, while a file sent whole gets the
   * plain text.
   */
  #follow({ progress, completedChunks, chunks }: R2UploadTask) {
    const statusText = chunks.length > 1 ? `上传中: ${completedChunks}/${chunks.length} 分片` : '上传中...'
    this.update({ progress, statusText })
  }
}
