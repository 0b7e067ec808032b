import type { Clock } from '#/base/Clock'
import type { R2UploadService } from '#/model/uploads/R2UploadService'
import type { R2UploadTask } from '#/model/uploads/R2UploadTask'
import { type Measured, type Mode, modes } from './results'

const quietMs = 500
const quietPercent = 5

interface App {
  readonly uploads: Pick<R2UploadService, 'uploadFile'>
  readonly clock: Pick<Clock, 'ticks'>
  readonly log: (line: string) => void
}

/** Measures all that an upload takes: reading the file, asking for the leave, and the way into the storage. */
export class UploadMeter {
  constructor(private readonly app: App) {}

  /** @param chunkSize is that of the server when it is left out, which then sends small files whole. */
  async measure(file: File, mode: Mode, prefix: string, chunkSize?: number): Promise<Measured> {
    const { uploads, clock, log } = this.app
    const start = clock.ticks()
    const answer = await uploads.uploadFile(file, {
      type: 'test',
      chunkSize,
      chunkMode: mode === 'concurrent' ? 'concurrent' : 'sequential',
      onProgress: this.#follow(`${prefix} ${modes[mode].shortName}`, mode !== 'direct'),
      onStatusChange: ({ status }, previous) => log(`${prefix} 状态: ${previous} -> ${status}`),
    })
    const timeMs = Math.round(clock.ticks() - start)
    return { timeMs, isSuccess: answer.ok, errorMessage: answer.ok ? undefined : answer.error.message }
  }

  /** Tells of the progress twice a second, and of each leap. */
  #follow(prefix: string, hasParts: boolean) {
    const { clock, log } = this.app
    let last = { ticks: Number.NEGATIVE_INFINITY, percent: 0 }
    return ({ progress, completedChunks, chunks }: R2UploadTask) => {
      const now = { ticks: clock.ticks(), percent: Math.round(progress * 100) }
      const isSoon = now.ticks - last.ticks < quietMs && Math.abs(now.percent - last.percent) < quietPercent
      if (isSoon) return
      last = now
      log(`${prefix} 进度: ${now.percent}%${hasParts ? ` (${completedChunks}/${chunks.length})` : ''}`)
    }
  }
}
