const wantedTaps = 5
const longestMs = 2000

/** Notices five taps, all within two seconds of the first. */
export class TapSeries {
  #startMs = -Infinity
  #taps = 0

  /** True for the fifth. */
  tap(nowMs: number): boolean {
    if (nowMs - this.#startMs > longestMs) {
      this.#startMs = nowMs
      this.#taps = 0
    }
    this.#taps++
    if (this.#taps < wantedTaps) return false
    this.#taps = 0
    return true
  }
}
