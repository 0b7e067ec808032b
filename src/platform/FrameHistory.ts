/**
 * The way that a web page inside the app has gone by itself. A page can't look into those of other hosts, but the browser
 * counts their steps in the history of the whole tab.
 */
export class FrameHistory {
  /** Steps of frames before this one began its way; nothing until its first page is there. */
  #start: number | undefined
  /** How many steps the learner went back since the last new one. */
  #returned = 0
  #isReturning = false

  /** Another frame has taken the place of the last one. */
  begin() {
    this.#start = undefined
  }

  /** The frame shows a page, its first or another one. */
  loaded() {
    if (this.#start === undefined) {
      this.#start = this.#steps
      this.#returned = 0
    } else if (!this.#isReturning) this.#returned = 0 // a new step drops those that lay ahead
    this.#isReturning = false
  }

  /** False when the frame is at the beginning of its way, or when the browser doesn't tell. */
  goBack(): boolean {
    if (this.#start === undefined || this.#steps - this.#start - this.#returned <= 0) return false
    this.#returned++
    this.#isReturning = true
    history.back()
    return true
  }

  get #steps(): number {
    return window.navigation ? history.length - navigation.entries().length : 0 // older Safaris
  }
}
