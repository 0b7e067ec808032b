import type { Clock } from '#/base/Clock'
import { type Off, Store } from '#/base/Store'

interface State {
  /** The text scrolls along with the voice. */
  readonly isFollowing: boolean
  /** The sentence that is heard is out of view, and a tap brings it back. */
  readonly isSyncShown: boolean
  readonly isBarShown: boolean
}

/** What it moves: the list of sentences. */
export interface FollowedText {
  scrollTo(index: number): void
  isOutOfView(index: number): boolean
}

/** A learner who looks elsewhere in the text is brought back so long after the last scrolling. */
const patienceMs = 10_000
/** So far the text moves before the bar above it goes or comes. */
const barPx = 10

/** Keeps the sentence that is heard in view, unless the learner looks elsewhere. */
export class TextFollower extends Store<State> {
  #index = 0
  #isPlaying = false
  #offset = 0
  #travelled = 0
  #callOff: Off = () => {}

  constructor(
    private readonly clock: Pick<Clock, 'after'>,
    private readonly text: FollowedText,
  ) {
    super({ isFollowing: true, isSyncShown: false, isBarShown: true })
  }

  /** Where the voice is. The text moves when that is another sentence. */
  reach(index: number) {
    if (index === this.#index) return
    this.#index = index
    if (this.state.isFollowing) this.text.scrollTo(index)
    else this.#showSync()
  }

  /** More of the text is there: perhaps only now the place where the voice is. */
  grow() {
    if (this.state.isFollowing && this.#index > 0) this.text.scrollTo(this.#index)
  }

  /** A short buffering is no pause. */
  setPlaying(isPlaying: boolean) {
    if (isPlaying === this.#isPlaying) return
    this.#isPlaying = isPlaying
    if (!isPlaying) this.#callOff()
    this.#showSync()
  }

  /** The learner has chosen the place where the voice is now, or it has come to an end: that is seen in any case. */
  show(index = this.#index) {
    this.text.scrollTo(index)
  }

  /** The learner scrolls. */
  leave() {
    this.update({ isFollowing: false })
    this.#callOff()
    if (this.#isPlaying) this.#callOff = this.clock.after(patienceMs, () => this.syncToCurrentSentence())
  }

  /** The text no longer moves. */
  rest() {
    if (!this.state.isFollowing) this.leave() // the patience begins only now
  }

  /**
   * The text has moved, for whatever reason. At its end the browser moves it itself when the bar goes, which mustn't bring
   * the bar back.
   */
  scroll(offset: number, isAtEnd = false) {
    const delta = offset - this.#offset
    this.#offset = offset
    if (!this.state.isFollowing) this.#showSync()
    if (offset <= 0) {
      this.#travelled = 0
      return this.update({ isBarShown: true })
    }
    if (this.state.isFollowing || delta === 0 || isAtEnd) return
    if (delta > 0 !== this.#travelled > 0) this.#travelled = 0
    this.#travelled += delta
    if (Math.abs(this.#travelled) > barPx) this.update({ isBarShown: this.#travelled < 0 })
  }

  /** Back to the voice, and along with it from now on. */
  readonly syncToCurrentSentence = () => {
    this.#callOff()
    this.update({ isFollowing: true, isSyncShown: false })
    this.text.scrollTo(this.#index)
  }

  close() {
    this.#callOff()
  }

  #showSync() {
    const isLeft = this.#isPlaying && !this.state.isFollowing
    this.update({ isSyncShown: isLeft && this.text.isOutOfView(this.#index) })
  }
}
