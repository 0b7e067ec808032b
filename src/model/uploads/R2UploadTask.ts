export type R2UploadStatus = 'pending' | 'initializing' | 'uploading' | 'completing' | 'completed' | 'failed'

interface Chunk {
  readonly size: number
  readonly sentBytes: number
  readonly isUploaded: boolean
}

interface Watcher {
  readonly onProgress?: (task: R2UploadTask) => void
  readonly onStatusChange?: (task: R2UploadTask, previous: R2UploadStatus) => void
}

/** How far one file has come on its way into the storage. */
export class R2UploadTask {
  #status: R2UploadStatus = 'pending'
  /** A file that goes whole is a single one. */
  readonly chunks: Chunk[]

  constructor(
    readonly file: Blob,
    private readonly chunkSize: number,
    private readonly watcher: Watcher = {},
  ) {
    const count = Math.max(1, Math.ceil(file.size / chunkSize))
    this.chunks = Array.from({ length: count }, (_, index) => {
      return { size: this.cut(index).size, sentBytes: 0, isUploaded: false }
    })
  }

  get status(): R2UploadStatus {
    return this.#status
  }

  set status(status) {
    const previous = this.#status
    this.#status = status
    this.watcher.onStatusChange?.(this, previous)
  }

  get fileSize(): number {
    return this.file.size
  }

  get uploadedBytes(): number {
    return this.chunks.reduce((sum, { sentBytes }) => sum + sentBytes, 0)
  }

  /** From 0 to 1. */
  get progress(): number {
    return this.fileSize > 0 ? this.uploadedBytes / this.fileSize : 0
  }

  get completedChunks(): number {
    return this.chunks.filter(({ isUploaded }) => isUploaded).length
  }

  cut(index: number): Blob {
    return this.file.slice(index * this.chunkSize, (index + 1) * this.chunkSize)
  }

  follow(index: number, sentBytes: number) {
    this.#change(index, { sentBytes })
  }

  finish(index: number) {
    this.#change(index, { sentBytes: this.chunks[index]?.size, isUploaded: true })
  }

  #change(index: number, change: Partial<Chunk>) {
    const chunk = this.chunks[index]
    if (!chunk) return // the storage tells of a part that this file doesn't have
    this.chunks[index] = { ...chunk, ...change }
    this.watcher.onProgress?.(this)
  }
}
