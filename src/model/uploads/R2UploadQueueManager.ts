/*
 * Works off a list of uploads with a single loop that adding and resuming set going. The loop
 * takes the next upload when the one before has settled, and the state tells how many wait.
 */
import { logHandle } from '#/base/log'
import { Store } from '#/base/Store'

interface State {
  readonly waitingCount: number
  readonly isProcessing: boolean
  readonly isPaused: boolean
}

/** Uploads that go one after the other, in the order in which they were added. */
export class R2UploadQueueManager extends Store<State> {
  static make = () => new R2UploadQueueManager()

  #waiting: readonly (() => Promise<unknown>)[] = []

  constructor() {
    super({ waitingCount: 0, isProcessing: false, isPaused: false })
  }

  add(upload: () => Promise<unknown>) {
    this.#wait([...this.#waiting, upload])
    void this.#process()
  }

  /** What has begun goes on. */
  pause() {
    this.update({ isPaused: true })
  }

  resume() {
    this.update({ isPaused: false })
    void this.#process()
  }

  clear() {
    this.#wait([])
  }

  async #process() {
    // No await lies between this check and setting the flag, so a second loop can't start. What is
    // added meanwhile is found on the next turn.
    if (this.state.isProcessing) return
    for (;;) {
      const [next, ...others] = this.#waiting
      // The pause is looked at between uploads, not during one.
      if (!next || this.state.isPaused) break
      this.#wait(others)
      this.update({ isProcessing: true })
      await next().catch((exception) => logHandle(exception, 'An upload of the queue has failed'))
    }
    this.update({ isProcessing: false })
  }

  #wait(uploads: readonly (() => Promise<unknown>)[]) {
    this.#waiting = uploads
    this.update({ waitingCount: uploads.length })
  }
}
