import type { Clock } from '#/base/Clock'

const maxAttempts = 15

/** The pause after a failed check, by how many have failed. */
const intervals = [
  { untilAttempt: 3, intervalMs: 2_000 },
  { untilAttempt: 5, intervalMs: 3_000 },
  { untilAttempt: maxAttempts, intervalMs: 10_000 },
]

/** Asks until something is ready, more and more rarely, and gives up after two minutes. */
export class PagePollingHelper {
  #turn = 0

  /**
   * @param onCheck looks whether it is ready.
   * @param onFinished is called once, when a check said so.
   */
  constructor(
    private readonly clock: Clock,
    private readonly onCheck: () => Promise<boolean>,
    private readonly onFinished: () => void,
  ) {}

  /** The first check comes at once. */
  start(): void {
    void this.#poll(++this.#turn)
  }

  /** A check that is under way then has no consequences. */
  stop(): void {
    this.#turn++
  }

  async #poll(turn: number) {
    for (let attempts = 1; attempts <= maxAttempts; attempts++) {
      const isReady = await this.onCheck()
      if (turn !== this.#turn) return
      if (isReady) return this.onFinished()
      await this.clock.wait(intervals.find(({ untilAttempt }) => attempts < untilAttempt)?.intervalMs ?? 0)
      if (turn !== this.#turn) return
    }
  }
}
