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
  readonly from: number
  to: number

  constructor(
    private readonly rows: readonly HTMLElement[],
    readonly element: HTMLElement,
    private readonly scroller: HTMLElement,
    private readonly startFinger: number,
  ) {
    this.#spans = rows.map((row) => ({ top: row.offsetTop, height: row.offsetHeight }))
    this.#startScroll = scroller.scrollTop
    this.#finger = startFinger
    this.from = rows.indexOf(element)
    this.to = this.from
    element.setAttribute('data-held', '')
    this.#scrollAtEdge()
  }

  follow(finger: number) {
    this.#finger = finger
    const [first, own, last] = [this.#spans[0], this.#spans[this.from], this.#spans.at(-1)]
    if (!first || !own || !last) return
    const wanted = finger - this.startFinger + this.scroller.scrollTop - this.#startScroll
    // Beyond the list it would make the page longer, and that would scroll on for ever.
    const distance = Math.max(first.top - own.top, Math.min(last.top + last.height - own.top - own.height, wanted))
    this.to = landingPlace(this.#spans, this.from, distance)
    this.rows.forEach((row, index) => {
      const goesUp = index > this.from && index <= this.to
      const goesDown = index < this.from && index >= this.to
      const way = index === this.from ? distance : goesUp ? -own.height : goesDown ? own.height : 0
      row.style.translate = `0 ${way}px`
    })
  }

  release() {
    cancelAnimationFrame(this.#frame)
    for (const row of this.rows) row.style.translate = ''
    this.element.removeAttribute('data-held')
  }

  #scrollAtEdge = () => {
    const { top, bottom } = this.scroller.getBoundingClientRect()
    const beyond = Math.min(0, this.#finger - top - edge) + Math.max(0, this.#finger - bottom + edge)
    if (beyond * (this.#finger - this.startFinger) > 0) {
      this.scroller.scrollTop += Math.max(-fastest, Math.min(fastest, (beyond / edge) * fastest))
      this.follow(this.#finger)
    }
    this.#frame = requestAnimationFrame(this.#scrollAtEdge)
  }
}
