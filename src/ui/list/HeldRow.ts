/** Where the rows of a list lie, also those that aren't drawn. */
export interface RowPlaces {
  readonly count: number
  getItemOffset(index: number): number
  getItemSize(index: number): number
}

/** Where a row lands that was pulled away from its place: behind those whose middle its edge has passed. */
export function landingPlace(rows: RowPlaces, from: number, distance: number): number {
  const top = rows.getItemOffset(from) + distance
  const bottom = top + rows.getItemSize(from)
  const middle = (index: number) => rows.getItemOffset(index) + rows.getItemSize(index) / 2
  let to = from
  if (distance < 0) while (to > 0 && middle(to - 1) > top) to--
  else while (to < rows.count - 1 && middle(to + 1) < bottom) to++
  return to
}

/** How near to the edge of the list's view the finger makes it scroll, and by how much at most with each frame. */
const edge = 70
const fastest = 14

/** The row under the finger, and those that make room for it. They only look moved: the list changes after the release. */
export class HeldRow {
  /** Where it was in sight when it was picked up. */
  readonly #startTop: number
  #finger: number
  #frame = 0
  readonly from: number
  to: number

  constructor(
    private readonly list: HTMLElement,
    readonly element: HTMLElement,
    private readonly rows: RowPlaces,
    private readonly scroller: HTMLElement,
    private readonly startFinger: number,
  ) {
    this.from = indexOf(element)
    this.to = this.from
    this.#startTop = rows.getItemOffset(this.from) - scroller.scrollTop
    this.#finger = startFinger
    element.setAttribute('data-held', '')
    this.#scrollAtEdge()
  }

  follow(finger: number) {
    this.#finger = finger
    const { rows, from, scroller } = this
    const [top, height] = [rows.getItemOffset(from), rows.getItemSize(from)]
    const last = rows.count - 1
    const lowest = rows.getItemOffset(last) + rows.getItemSize(last) - height
    const wanted = this.#startTop + finger - this.startFinger + scroller.scrollTop
    // Beyond the list it would make the page longer, and that would scroll on for ever.
    const distance = Math.max(rows.getItemOffset(0), Math.min(lowest, wanted)) - top
    this.to = landingPlace(rows, from, distance)
    for (const row of this.#drawn) {
      const index = indexOf(row)
      const goesUp = index > from && index <= this.to
      const goesDown = index < from && index >= this.to
      const way = index === from ? distance : goesUp ? -height : goesDown ? height : 0
      row.style.translate = `0 ${way}px`
    }
  }

  release() {
    cancelAnimationFrame(this.#frame)
    for (const row of this.#drawn) row.style.translate = ''
    this.element.removeAttribute('data-held')
  }

  /** Others, when the list has scrolled. */
  get #drawn() {
    return this.list.querySelectorAll('li')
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

export const indexOf = (row: HTMLElement) => Number(row.dataset.index)
