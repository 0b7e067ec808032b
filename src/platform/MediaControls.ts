import type { Off } from '#/base/Store'
import { createSilence } from './createSilence'
import { openInTap } from './openInTap'

/** What the phone says is being heard. */
export interface MediaItem {
  readonly title: string
  readonly artist?: string
  /** Names the player. */
  readonly album: string
  /** The address of a picture; the app's own when absent. */
  readonly artwork?: string
  /** Absent while nobody knows it. */
  readonly durationMs?: number
  readonly positionMs?: number
  /** 1 is normal: the phone counts the time itself. */
  readonly speed?: number
}

const actions = {
  play: 'play',
  pause: 'pause',
  stop: 'stop',
  previoustrack: 'skipToPrevious',
  nexttrack: 'skipToNext',
} as const

export type MediaCommand = (typeof actions)[keyof typeof actions]

/** What the phone asks of a player. Only some can go to a place within what is heard. */
export interface MediaCommands extends Readonly<Record<MediaCommand, () => void>> {
  readonly seek?: (positionMs: number) => void
}

/** The controls on the lock screen and among the notices, and the keys of headsets. */
export abstract class MediaControls {
  static make = (): MediaControls => new BrowserMediaControls()

  abstract show(item: MediaItem, isPlaying: boolean): void
  abstract hide(): void
  /** The keys steer this player from now on. */
  abstract connect(player: MediaCommands): Off
}

/** So far the phone may be beside the place that is heard. */
const toleranceMs = 500

const logo = '/assets/images/player_logo.webp'

export class BrowserMediaControls extends MediaControls {
  /** Phones let one tab sound at a time; on a computer, the tabs see to it themselves. */
  readonly #otherTabs = new BroadcastChannel('sound')
  #player: MediaCommands | undefined
  #isPlaying = false
  #silence: HTMLAudioElement | undefined
  #shown: MediaMetadataInit = {}
  #counted = { length: 0, speed: 0, startMs: 0 }

  constructor() {
    super()
    this.#otherTabs.onmessage = () => this.#isPlaying && this.#player?.pause()
  }

  show({ title, artist, album, artwork = logo, durationMs, positionMs = 0, speed = 1 }: MediaItem, isPlaying: boolean) {
    if (isPlaying && !this.#isPlaying) this.#otherTabs.postMessage('begins')
    this.#isPlaying = isPlaying
    const shown = { title, artist, album, artwork: [{ src: artwork }] }
    // The position changes often, and the phone would fetch the picture each time.
    if (JSON.stringify(shown) !== JSON.stringify(this.#shown))
      navigator.mediaSession.metadata = new MediaMetadata(shown)
    this.#shown = shown
    this.#showPosition({ durationMs, positionMs, speed }, isPlaying)
    navigator.mediaSession.playbackState = isPlaying ? 'playing' : 'paused'
    this.#silence ??= createLongSilence()
    if (!isPlaying) this.#silence.pause()
    else if (this.#silence.paused) this.#silence.play().catch(() => {}) // whoever plays the sound itself tells what is wrong
  }

  hide() {
    this.#isPlaying = false
    navigator.mediaSession.metadata = null
    navigator.mediaSession.setPositionState()
    this.#shown = {}
    this.#counted = { length: 0, speed: 0, startMs: 0 }
    navigator.mediaSession.playbackState = 'none'
    if (!this.#silence) return
    this.#silence.pause()
    URL.revokeObjectURL(this.#silence.src)
    this.#silence.removeAttribute('src')
    this.#silence.load() // else the phone goes on showing it
    this.#silence = undefined
  }

  /** The phone counts on by itself: it needs to know only what it can't foresee. */
  #showPosition({ durationMs = 0, positionMs = 0, speed = 1 }: Omit<MediaItem, 'title' | 'album'>, isPlaying: boolean) {
    const counted = {
      length: durationMs,
      speed: isPlaying ? speed : 0,
      startMs: positionMs - (isPlaying ? performance.now() * speed : 0),
    }
    const { length, speed: before, startMs } = this.#counted
    if (length === counted.length && before === counted.speed && Math.abs(startMs - counted.startMs) < toleranceMs)
      return
    this.#counted = counted
    const [duration, position] = [durationMs / 1000, Math.min(positionMs, durationMs) / 1000]
    navigator.mediaSession.setPositionState(duration > 0 ? { duration, position, playbackRate: speed } : undefined)
  }

  connect(player: MediaCommands): Off {
    this.#player = player
    const { mediaSession } = navigator
    const names = Object.keys(actions) as (keyof typeof actions)[]
    for (const name of names) mediaSession.setActionHandler(name, () => player[actions[name]]())
    const { seek } = player
    mediaSession.setActionHandler('seekto', seek ? ({ seekTime = 0 }) => seek(seekTime * 1000) : null)
    return () => {
      for (const name of [...names, 'seekto'] as const) mediaSession.setActionHandler(name, null)
    }
  }
}

/** Browsers show controls only for a sound of more than five seconds, and words are shorter. */
function createLongSilence(): HTMLAudioElement {
  const audio = new Audio(URL.createObjectURL(createSilence(10)))
  audio.loop = true
  openInTap(audio)
  return audio
}

/** Notes what the phone would show, and sends the commands that a test gives. */
export class FakeMediaControls extends MediaControls {
  shown: { readonly item: MediaItem; readonly isPlaying: boolean } | undefined
  /** What the keys steer. */
  player: MediaCommands | undefined

  show(item: MediaItem, isPlaying: boolean) {
    this.shown = { item, isPlaying }
  }

  hide() {
    this.shown = undefined
  }

  connect(player: MediaCommands): Off {
    this.player = player
    return () => {
      this.player = undefined
    }
  }
}
