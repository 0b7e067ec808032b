interface Span {
  readonly top: number
  readonly height: number
}

/** Where a row lands that was pulled away from its place: behind those whose middle its edge has passed. */
export function landingPlace(rows: readonly Span[], from: number, distance: number): number {
  const held = rows[from]
  if (!held) return from
  const top = held.top + distance
  const middle = (row: Span) => row.top + row.height / 2
  const passedAbove = rows.filter((row, index) => index < from && middle(row) > top).length
  const passedBelow = rows.filter((row, index) => index > from && middle(row) < top + held.height).length
  return from - passedAbove + passedBelow
}

/** How near to the edge of the list's view the finger makes it scroll, and by how much at most with each frame. */
const edge = 70
const fastest = 14

/** The row under the finger, and those that make room for it. They only look moved: the list changes after the release. */
export class HeldRow {
  readonly #spans: readonly Span[]
  readonly #startScroll: number
  #finger: number
  #frame = 0
  to: number

  constructor(
    private readonly rows: readonly HTMLElement[],
    readonly from: number,
    private readonly scroller: HTMLElement,
    private readonly startFinger: number,
  ) {
    this.#spans = rows.map((row) => ({ top: row.offsetTop, height: row.offsetHeight }))
    this.#startScroll = scroller.scrollTop
    this.#finger = startFinger
    this.to = from
    rows[from]?.setAttribute('data-held', '')
    this.#scrollAtEdge()
  }

  follow(finger: number) {
    this.#finger = finger
    const distance = finger - this.startFinger + this.scroller.scrollTop - this.#startScroll
    this.to = landingPlace(this.#spans, this.from, distance)
    const height = this.#spans[this.from]?.height ?? 0
    this.rows.forEach((row, index) => {
      const makesRoom =
        index > this.from && index <= this.to ? -height : index < this.from && index >= this.to ? height : 0
      row.style.translate = `0 ${index === this.from ? distance : makesRoom}px`
    })
  }

  release() {
    cancelAnimationFrame(this.#frame)
    for (const row of this.rows) row.style.translate = ''
    this.rows[this.from]?.removeAttribute('data-held')
  }

  #scrollAtEdge = () => {
    const { top, bottom } = this.scroller.getBoundingClientRect()
    const beyond = Math.min(0, this.#finger - top - edge) + Math.max(0, this.#finger - bottom + edge)
    if (beyond !== 0) {
      this.scroller.scrollTop += Math.max(-fastest, Math.min(fastest, (beyond / edge) * fastest))
      this.follow(this.#finger)
    }
    this.#frame = requestAnimationFrame(this.#scrollAtEdge)
  }
}
