import type { ReadingHandler } from '#/model/reading/ReadingHandler'
import type { SentencePlaybackSettingsProvider, SentencePlayMode } from './SentencePlaybackSettingsProvider'

type Engine = Pick<ReadingHandler, 'state' | 'isGoingOn' | 'nextIndex' | 'previousIndex' | 'skipToIndex' | 'pause'>

/** What the learner's fingers mean to the player: the card in sight is always the sentence that is heard next. */
export class SentencePlaybackSession {
  constructor(
    private readonly engine: Engine,
    private readonly settings: Pick<SentencePlaybackSettingsProvider, 'state' | 'change'>,
  ) {}

  /** Begins with the sentence in sight, from its first word. */
  readonly togglePlayPause = (isPlaying: boolean) => {
    if (isPlaying) this.engine.skipToIndex(this.engine.state.index)
    else this.engine.pause()
  }

  /** Goes to another card. It is heard if the one before was. */
  readonly turnTo = (index: number) => this.engine.skipToIndex(index, this.engine.isGoingOn)
  readonly nextSentence = () => this.turnTo(this.engine.nextIndex)
  readonly previousSentence = () => this.turnTo(this.engine.previousIndex)

  isInSight(index: number): boolean {
    return index === this.engine.state.index
  }

  /** The learner has written a sentence, and hears the next one. */
  nextAfterDictation() {
    this.engine.skipToIndex(this.engine.nextIndex)
  }

  /** Each way of listening goes on for itself; a dictation begins in silence. */
  changeMode(playMode: SentencePlayMode) {
    if (playMode === this.settings.state.playMode) return
    if (playMode === 'dictation') this.engine.pause()
    this.settings.change({ playMode })
  }

  /** Is silent, and begins the sentence anew when it goes on: what is changed meanwhile holds for all of it. */
  rest() {
    this.engine.skipToIndex(this.engine.state.index, false)
  }
}
