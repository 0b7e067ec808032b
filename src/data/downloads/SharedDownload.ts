import { aborted } from '#/base/timing/aborted'
import type { DownloadFailure } from './PartialDownloads'

type OnProgress = (fraction: number) => void
/** Answers with nothing once the file is there. */
type Result = Promise<DownloadFailure | undefined>

/** One download for everybody who wants the same file. It goes on until nobody waits for it any more. */
export class SharedDownload {
  readonly result: Result
  readonly #stop = new AbortController()
  readonly #listeners = new Set<OnProgress>()
  #waiting = 0

  constructor(
    readonly path: string,
    download: (signal: AbortSignal, onProgress: OnProgress) => Result,
  ) {
    this.result = download(this.#stop.signal, (fraction) => {
      for (const listener of this.#listeners) listener(fraction)
    })
  }

  /** It may take a moment to end. Whoever comes now needs a new one. */
  get isStopped(): boolean {
    return this.#stop.signal.aborted
  }

  /** @param signal ends the waiting. */
  async wait(onProgress?: OnProgress, signal?: AbortSignal): Result {
    if (onProgress) this.#listeners.add(onProgress)
    this.#waiting++
    if (!signal) return this.result
    await Promise.race([this.result, aborted(signal)])
    this.#waiting--
    if (!signal.aborted) return this.result
    if (onProgress) this.#listeners.delete(onProgress)
    if (this.#waiting === 0) await this.stop()
    return 'stopped'
  }

  async stop() {
    this.#stop.abort()
    await this.result
  }
}
