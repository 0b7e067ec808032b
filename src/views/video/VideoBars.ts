import type { Clock } from '#/base/Clock'
import { type Off, Store } from '#/base/Store'

const shownMs = 3000
const fadeMs = 500

/** When the bars over a film are seen: from a tap until nobody has used them for a while. */
export class VideoBars extends Store<{ readonly status: 'hidden' | 'shown' | 'fading' }> {
  #callOff: Off = () => {}
  #isLasting = false

  constructor(private readonly clock: Pick<Clock, 'after'>) {
    super({ status: 'hidden' })
  }

  /** @param isLasting for whoever needs longer to reach them: they stay until the next call. */
  toggle(isLasting = false) {
    if (this.state.status === 'shown') return this.#fade()
    this.#callOff()
    this.#isLasting = isLasting
    this.update({ status: 'shown' })
    this.keep()
  }

  /** They were used: their time starts anew. */
  keep() {
    if (this.state.status === 'shown' && !this.#isLasting) this.#next(shownMs, () => this.#fade())
  }

  /** They stay until `keep` is called. */
  hold() {
    if (this.state.status === 'shown') this.#callOff()
  }

  #fade() {
    this.update({ status: 'fading' })
    this.#next(fadeMs, () => this.update({ status: 'hidden' }))
  }

  #next(pauseMs: number, run: () => void) {
    this.#callOff()
    this.#callOff = this.clock.after(pauseMs, run)
  }
}
