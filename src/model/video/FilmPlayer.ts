import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { type AudioHandler, SoundFloor } from '#/model/sound/SoundFloor'
import { FileMedia } from '#/platform/FileMedia'
import { isUnderway, type MediaAdapter, type MediaState } from '#/platform/MediaAdapter'
import type { MediaItem } from '#/platform/MediaControls'

interface State extends MediaState {
  readonly item?: MediaItem
}

/** Plays the one film of a page as soon as it can. At its end it goes back to the start and rests. */
export class FilmPlayer extends Store<State> implements AudioHandler {
  static open = (services: Services, title: string) =>
    new FilmPlayer(FileMedia.open(services), services.get(SoundFloor), title)

  constructor(
    private readonly media: MediaAdapter,
    private readonly floor: Pick<SoundFloor, 'takeAsPlayer'>,
    private readonly title: string,
  ) {
    super(media.state)
    media.subscribe(() => {
      this.update(media.state)
      if (media.state.status === 'completed') media.seek(0)
    })
  }

  get surface() {
    return this.media.surface
  }

  get isGoingOn() {
    return isUnderway(this.state.status)
  }

  /** The answer ends it. */
  open(source: string | Blob): Off {
    this.media.load(source).then(this.play, () => {}) // the state tells
    return () => {
      this.stop()
      this.media.close()
    }
  }

  readonly play = () => {
    if (this.state.status !== 'paused') return
    this.floor.takeAsPlayer(this)
    this.update({ item: { title: this.title, album: 'Video' } })
    this.media.play().catch(() => {}) // refused before the first tap: it rests, and the button shows so
  }

  readonly pause = () => this.media.pause()
  readonly seek = (positionMs: number) => this.media.seek(positionMs)
  readonly hold = (isHeld: boolean) => this.media.hold(isHeld)
  readonly skipToNext = () => {}
  readonly skipToPrevious = () => {}

  readonly stop = () => {
    this.media.pause()
    this.update({ item: undefined })
  }
}
