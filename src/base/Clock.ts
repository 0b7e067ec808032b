import type { Off } from './Store'

/** The one source of time. Whatever reads it or waits gets it handed in, so that a test can move it by hand. */
export abstract class Clock {
  /** Milliseconds since 1970. */
  abstract now(): number
  /** Milliseconds that never jump, for measuring. */
  abstract ticks(): number
  /** Runs once after the pause, also while the page is hidden. The answer calls it off. */
  abstract after(pauseMs: number, run: () => void): Off

  wait(pauseMs: number): Promise<void> {
    return new Promise((done) => this.after(pauseMs, done))
  }

  /** Runs again and again, the first time after one pause. */
  every(pauseMs: number, run: () => void): Off {
    let off: Off
    const next = () => {
      off = this.after(pauseMs, () => {
        next()
        run()
      })
    }
    next()
    return () => off()
  }
}

/** A clock that stands still until a test moves it. */
export class FakeClock extends Clock {
  #jobs: { due: number; run: () => void }[] = []
  #ticks = 0

  constructor(private readonly start = Date.UTC(2027, 0, 1)) {
    super()
  }

  now() {
    return this.start + this.#ticks
  }

  ticks() {
    return this.#ticks
  }

  after(pauseMs: number, run: () => void): Off {
    const job = { due: this.#ticks + pauseMs, run }
    this.#jobs.push(job)
    return () => {
      this.#jobs = this.#jobs.filter((other) => other !== job)
    }
  }

  /** Moves on, running what falls due in its order and letting promises settle in between. */
  async advance(ms: number) {
    const end = this.#ticks + ms
    await settle()
    for (;;) {
      const next = this.#jobs.filter((job) => job.due <= end).sort((a, b) => a.due - b.due)[0]
      if (!next) break
      this.#jobs = this.#jobs.filter((job) => job !== next)
      this.#ticks = Math.max(this.#ticks, next.due)
      next.run()
      await settle()
    }
    this.#ticks = end
  }
}

async function settle() {
  for (let turn = 0; turn < 50; turn++) await Promise.resolve()
}
