import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { type MediaCommand, MediaControls, type MediaItem } from '#/platform/MediaControls'

/** "waiting": nothing can be heard, as in a tunnel, and the player goes on by itself. "failed": it has given up. */
export type AudioStatus = 'stopped' | 'loading' | 'playing' | 'waiting' | 'failed'

/** Whether more will be heard unless somebody stops the player. */
export const isGoingOn = (status: AudioStatus) => status !== 'stopped' && status !== 'failed'

/** A player that goes on while the app is in the background: one of words, sentences or articles. */
export interface AudioHandler extends Readonly<Record<MediaCommand, () => void>> {
  readonly state: {
    readonly status: AudioStatus
    /** What is heard; nothing before the first sound, and once the player is stopped for good. */
    readonly item?: MediaItem
  }
  readonly subscribe: (listener: () => void) => Off
}

/**
 * Gives the phone's media controls to one player at a time, so that no two of them are heard together. Words that a page
 * says and videos are none of its players: they may sound beside one.
 */
export class AudioServiceManager {
  static make = ({ get }: Services) => new AudioServiceManager(get(MediaControls))

  #leave: Off = () => {}

  constructor(private readonly controls: MediaControls) {}

  /** Stops whatever played before. The answer stops this one, and the controls go. */
  switchToHandler(handler: AudioHandler): Off {
    this.#leave()
    const show = () => {
      const { item, status } = handler.state
      if (item) this.controls.show(item, isGoingOn(status))
      else this.controls.hide()
    }
    const unfollow = handler.subscribe(show)
    const uncommand = this.controls.onCommand((command) => handler[command]())
    const leave = () => {
      if (this.#leave !== leave) return // another one has taken its place
      this.#leave = () => {}
      handler.stop()
      unfollow()
      uncommand()
    }
    this.#leave = leave
    return leave
  }
}
