import type { Clock } from '#/base/Clock'

/** Counts whole seconds while somebody practises; each stretch between two pauses drops its fraction. */
export class PracticeTimer {
  #startedAt: number | undefined
  #accumulatedSeconds = 0

  constructor(private readonly clock: Pick<Clock, 'ticks'>) {}

  get seconds(): number {
    const runningMs = this.#startedAt === undefined ? 0 : this.clock.ticks() - this.#startedAt
    return this.#accumulatedSeconds + Math.floor(runningMs / 1000)
  }

  start() {
    this.#startedAt ??= this.clock.ticks()
  }

  pause() {
    this.#accumulatedSeconds = this.seconds
    this.#startedAt = undefined
  }

  reset() {
    this.#accumulatedSeconds = 0
    this.#startedAt = undefined
  }
}
