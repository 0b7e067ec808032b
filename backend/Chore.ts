/** Work that is done now and then, and whenever somebody asks for it, but never twice at once. What fails is tried again. */
export class Chore {
  readonly #timer: NodeJS.Timeout
  #last: Promise<void> = Promise.resolve()

  /** @param failure what it means for now when the work fails, for the log. */
  constructor(
    private readonly work: () => Promise<void>,
    everyMs: number,
    private readonly failure: string,
  ) {
    this.#timer = setInterval(() => this.run(), everyMs).unref()
  }

  run(): Promise<void> {
    this.#last = this.#last.then(this.work).catch((error) => console.warn(`${this.failure}:`, error))
    return this.#last
  }

  /** What has begun ends first. */
  close(): Promise<void> {
    clearInterval(this.#timer)
    return this.#last
  }
}
