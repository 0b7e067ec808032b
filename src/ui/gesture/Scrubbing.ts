import { Store } from '#/base/Store'

interface State {
  /** How the learner goes through the article: with a finger across the page, or round the play button. */
  readonly by?: 'swipe' | 'turn'
  /** Where the finger points at. */
  readonly positionMs: number
}

interface Seekable {
  readonly positionMs: number
  /** Absent while nobody knows it. */
  readonly durationMs?: number
  seek(positionMs: number): void
}

/** A place that the learner looks for with a finger. The article goes there when the finger is lifted. */
export class Scrubbing extends Store<State> {
  #startMs = 0

  /** @param onSought comes after the article has gone there. */
  constructor(
    private readonly article: Seekable,
    private readonly onSought = () => {},
  ) {
    super({ by: undefined, positionMs: 0 })
  }

  /** False when there is nothing to go through. */
  start(by: 'swipe' | 'turn'): boolean {
    if (!this.article.durationMs) return false
    this.#startMs = this.article.positionMs
    this.update({ by, positionMs: this.#clamp(0) })
    return true
  }

  /** @param share of the whole length, since the finger came down. */
  move(share: number) {
    if (!this.article.durationMs) return this.cancel()
    if (this.state.by) this.update({ positionMs: this.#clamp(share) })
  }

  end() {
    const { by, positionMs } = this.state
    this.cancel()
    if (!by) return
    this.article.seek(positionMs)
    this.onSought()
  }

  cancel() {
    this.update({ by: undefined })
  }

  #clamp(share: number): number {
    const { durationMs = 0 } = this.article
    return Math.min(durationMs, Math.max(0, this.#startMs + Math.round(durationMs * share)))
  }
}
