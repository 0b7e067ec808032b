import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { type MediaCommands, MediaControls, type MediaItem } from '#/platform/MediaControls'

/** A player that goes on while the app is in the background: one of words, sentences, articles or films. */
export interface AudioHandler extends MediaCommands {
  readonly state: {
    /** What is heard; nothing before the first sound, and once the player is stopped for good. */
    readonly item?: MediaItem
    /** Of what is long enough to have a place in it. */
    readonly positionMs?: number
    readonly durationMs?: number
  }
  /** Whether more will be heard unless somebody stops the player. */
  readonly isGoingOn: boolean
  readonly subscribe: (listener: () => void) => Off
  /**
   * Something short comes first: the player is silent until that is over, and then goes on. Its status stays, so that the
   * learner can pause it meanwhile.
   */
  readonly hold: (isHeld: boolean) => void
}

/** Whoever says something short: a word, the sample of a voice, a reply. */
interface Speaker {
  stop(): void
}

/**
 * Decides who may be heard. Whatever sounds asks for the floor when it begins, and not when its page opens: so there are
 * never two voices, whoever started them. Effects, such as the click of a key, don't ask.
 */
export class SoundFloor {
  static make = ({ get }: Services) => new SoundFloor(get(MediaControls))

  #player: AudioHandler | undefined
  #unfollow: Off = () => {}
  #speaker: Speaker | undefined
  #turn = 0
  #isListening = false

  constructor(private readonly controls: MediaControls) {}

  /** For a player, whenever it is told to play: the one before pauses, and the phone's controls steer this one. */
  takeAsPlayer(player: AudioHandler): void {
    if (player !== this.#player) this.#player?.pause()
    const speaker = this.#speaker
    this.#endMoment()
    speaker?.stop()
    if (player === this.#player) return
    this.#leave()
    this.#player = player
    const unfollow = player.subscribe(() => this.#show(player))
    const disconnect = this.controls.connect(player)
    this.#unfollow = () => {
      unfollow()
      disconnect()
    }
  }

  /** For something short: the player is silent until the answer is called. */
  takeForMoment(speaker: Speaker): Off {
    const turn = ++this.#turn
    const before = this.#speaker
    this.#speaker = speaker
    if (before !== speaker) before?.stop()
    this.#player?.hold(true)
    return () => {
      if (turn === this.#turn) this.#endMoment()
    }
  }

  /**
   * While the learner is recorded: all else is silent until the answer is called, and nobody should begin.
   *
   * @param endsPlayer for a learner who talks on and on: the player doesn't come in between.
   */
  listen({ endsPlayer = false } = {}): Off {
    if (endsPlayer) this.#player?.pause()
    const giveBack = this.takeForMoment({ stop: () => {} })
    this.#isListening = true
    return () => {
      this.#isListening = false
      giveBack()
    }
  }

  get isListening(): boolean {
    return this.#isListening
  }

  /** Whether no other player was told to play since this one was. */
  isLast(player: AudioHandler): boolean {
    return player === this.#player
  }

  /** Whether something of the app can be heard, or is about to be. */
  get isSounding(): boolean {
    return this.#speaker !== undefined || (this.#player?.isGoingOn ?? false)
  }

  /** For a learner who leaves: the next one hears nothing of it. */
  clear() {
    this.#speaker?.stop()
    this.#player?.stop()
  }

  #endMoment() {
    this.#turn++
    if (!this.#speaker) return
    this.#speaker = undefined
    this.#player?.hold(false)
  }

  #show(player: AudioHandler) {
    const { item, positionMs, durationMs } = player.state
    if (item) this.controls.show({ ...item, positionMs, durationMs }, player.isGoingOn)
    else this.#leave()
  }

  #leave() {
    this.#unfollow()
    this.#unfollow = () => {}
    this.#player = undefined
    this.controls.hide()
  }
}
