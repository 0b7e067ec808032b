import type { Clock } from '#/base/Clock'
import type { Off } from '#/base/Store'
import { Turning } from '#/ui/gesture'

/** A sentence and, where a finger is on one, a word of it. */
export interface TouchedPlace {
  readonly index: number
  readonly partIndex?: number
}

/** What has come under the finger. */
export interface Touched {
  readonly place?: TouchedPlace
  /** The middle of the button that it can circle around. */
  readonly centre?: Point
  /** Whether it can go through the article from here: not from the edge, where the phone's own way back begins. */
  readonly isFree: boolean
  /** Of the page. */
  readonly width: number
}

interface Point {
  readonly x: number
  readonly y: number
}

interface Handlers {
  onTap(place: TouchedPlace): void
  onDoubleTap(place: TouchedPlace): void
  onLongPress(place: TouchedPlace): void
  /** The finger scrolls, which the browser sees to. */
  onScroll(): void
  readonly scrubbing: {
    start(by: 'swipe' | 'turn'): boolean
    move(share: number): void
    end(): void
    cancel(): void
  }
}

interface Finger extends Point, Touched {
  readonly id: number
  /** What it does, once that is known. Nothing of ours: it scrolls, or would if it could. */
  by?: 'swipe' | 'turn' | 'nothing'
  readonly turning?: Turning
}

/** How far a finger slips that rests. */
const slopPx = 18
const longPressMs = 500
const doubleTapMs = 250
/** So near to the centre, a circle has no direction. */
const deadZonePx = 8
/** So many ways across the page, or turns around the button, are the whole article. */
const wholeLength = 3

/**
 * Knows all that a finger does on the page of an article, so that nothing is taken for something else: it taps, taps twice,
 * rests, swipes through the article, circles around the play button, or scrolls.
 */
export class ArticleGestures {
  #finger: Finger | undefined
  #callOffLongPress: Off = () => {}
  /** A tap that a second one may follow. */
  #tap: (Point & { readonly place: TouchedPlace; readonly callOff: Off }) | undefined

  constructor(
    private readonly clock: Pick<Clock, 'after'>,
    private readonly handlers: Handlers,
  ) {}

  /** Whether the finger goes through the article. */
  get isScrubbing(): boolean {
    const { by = 'nothing' } = this.#finger ?? {}
    return by !== 'nothing'
  }

  /** Further fingers change nothing. */
  down(id: number, at: Point, touched: Touched) {
    if (this.#finger) return
    const turning = touched.centre && new Turning(touched.centre, deadZonePx)
    const by = turning?.follow(at) === false ? 'nothing' : undefined
    this.#finger = { id, ...at, ...touched, by, turning }
    if (touched.place) this.#callOffLongPress = this.clock.after(longPressMs, () => this.rest())
  }

  move(id: number, at: Point) {
    const finger = this.#finger
    if (finger?.id !== id) return
    finger.turning?.follow(at)
    const [x, y] = [at.x - finger.x, at.y - finger.y]
    finger.by ??= this.#recognise(finger, Math.abs(x), Math.abs(y))
    if (!this.isScrubbing) return
    const way = finger.turning ? finger.turning.turns : x / finger.width
    this.handlers.scrubbing.move(way / wholeLength)
  }

  up(id: number) {
    const { isScrubbing } = this
    const finger = this.#finger
    if (finger?.id !== id) return
    this.#forget()
    if (isScrubbing) this.handlers.scrubbing.end()
    else if (finger.place && !finger.by) this.#finishTap(finger.place, finger)
  }

  /** The browser has taken the finger over. */
  cancel(id: number) {
    const { isScrubbing } = this
    if (this.#finger?.id !== id) return
    this.#forget()
    if (isScrubbing) this.handlers.scrubbing.cancel()
    else this.handlers.onScroll()
  }

  /** The finger has rested for long enough: for ours, or for the phone's patience. */
  rest() {
    const { place, by } = this.#finger ?? {}
    if (!place || by) return
    this.#forget()
    this.handlers.onLongPress(place)
  }

  close() {
    this.#forget()
    this.#tap?.callOff()
  }

  #recognise({ centre, isFree }: Finger, x: number, y: number): Finger['by'] {
    const isTurn = centre !== undefined
    if (isTurn ? Math.hypot(x, y) < slopPx : Math.max(x, y) < slopPx) return undefined
    this.#callOffLongPress()
    const by = isTurn ? 'turn' : isFree && x >= y ? 'swipe' : 'nothing'
    return by !== 'nothing' && this.handlers.scrubbing.start(by) ? by : 'nothing'
  }

  #finishTap(place: TouchedPlace, { x, y }: Point) {
    const before = this.#tap
    before?.callOff()
    this.#tap = undefined
    // Between the two, the text may have followed the voice and brought another sentence under the finger.
    const isSecond = before && (before.place.index === place.index || Math.hypot(x - before.x, y - before.y) < slopPx)
    if (isSecond) return this.handlers.onDoubleTap(before.place)
    const callOff = this.clock.after(doubleTapMs, () => {
      this.#tap = undefined
      this.handlers.onTap(place)
    })
    this.#tap = { x, y, place, callOff }
  }

  #forget() {
    this.#callOffLongPress()
    this.#finger = undefined
  }
}
