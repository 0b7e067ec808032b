import { Clock } from '#/base/Clock'

interface Job {
  readonly due: number
  readonly run: () => void
}

/** Timers of a hidden page slow down to one a minute, those of a worker don't: while hidden, a worker beats the time. */
export class BrowserClock extends Clock {
  readonly #jobs = new Set<Job>()
  #beat: Worker | undefined

  constructor() {
    super()
    document.addEventListener('visibilitychange', () => this.#listenToBeat(document.hidden))
  }

  now() {
    return Date.now()
  }

  ticks() {
    return performance.now()
  }

  after(pauseMs: number, run: () => void) {
    const job = { due: this.ticks() + pauseMs, run }
    this.#jobs.add(job)
    setTimeout(this.#runDue, pauseMs)
    return () => void this.#jobs.delete(job)
  }

  readonly #runDue = () => {
    const now = this.ticks() + 1 // timers may fire a fraction of a millisecond early
    for (const job of [...this.#jobs]) if (job.due <= now && this.#jobs.delete(job)) job.run()
  }

  #listenToBeat(hidden: boolean) {
    if (!this.#beat) {
      const source = 'let i;onmessage=e=>{clearInterval(i);if(e.data)i=setInterval(()=>postMessage(0),50)}'
      this.#beat = new Worker(URL.createObjectURL(new Blob([source])))
      this.#beat.onmessage = this.#runDue
    }
    this.#beat.postMessage(hidden)
  }
}
