import type { Off } from '#/base/Store'

/** What the phone says is being heard. */
export interface MediaItem {
  readonly title: string
  readonly artist?: string
  /** Names the player. */
  readonly album: string
}

const actions = {
  play: 'play',
  pause: 'pause',
  stop: 'stop',
  previoustrack: 'skipToPrevious',
  nexttrack: 'skipToNext',
} as const

export type MediaCommand = (typeof actions)[keyof typeof actions]

/** The controls on the lock screen and among the notices, and the keys of headsets. */
export abstract class MediaControls {
  static make = (): MediaControls => new BrowserMediaControls()

  abstract show(item: MediaItem, isPlaying: boolean): void
  abstract hide(): void
  abstract onCommand(listener: (command: MediaCommand) => void): Off
}

export class BrowserMediaControls extends MediaControls {
  #silence: HTMLAudioElement | undefined

  show(item: MediaItem, isPlaying: boolean) {
    navigator.mediaSession.metadata = new MediaMetadata({
      ...item,
      artwork: [{ src: '/assets/images/player_logo.webp' }],
    })
    navigator.mediaSession.playbackState = isPlaying ? 'playing' : 'paused'
    this.#silence ??= createSilence()
    if (isPlaying)
      this.#silence.play().catch(() => {}) // whoever plays the sound itself tells what is wrong
    else this.#silence.pause()
  }

  hide() {
    navigator.mediaSession.metadata = null
    navigator.mediaSession.playbackState = 'none'
    if (!this.#silence) return
    this.#silence.pause()
    URL.revokeObjectURL(this.#silence.src)
    this.#silence.removeAttribute('src')
    this.#silence.load() // else the phone goes on showing it
    this.#silence = undefined
  }

  onCommand(listener: (command: MediaCommand) => void): Off {
    const names = Object.keys(actions) as (keyof typeof actions)[]
    for (const name of names) navigator.mediaSession.setActionHandler(name, () => listener(actions[name]))
    return () => {
      for (const name of names) navigator.mediaSession.setActionHandler(name, null)
    }
  }
}

const seconds = 10
const samplesPerSecond = 8000

/** Browsers show controls only for a sound of more than five seconds, and words are shorter. */
function createSilence(): HTMLAudioElement {
  const size = seconds * samplesPerSecond
  const header = new DataView(new ArrayBuffer(44))
  const writeText = (at: number, text: string) => {
    for (let index = 0; index < text.length; index++) header.setUint8(at + index, text.charCodeAt(index))
  }
  writeText(0, 'RIFF')
  header.setUint32(4, 36 + size, true)
  writeText(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true) // uncompressed
  header.setUint16(22, 1, true) // one channel
  header.setUint32(24, samplesPerSecond, true)
  header.setUint32(28, samplesPerSecond, true)
  header.setUint16(32, 1, true)
  header.setUint16(34, 8, true) // bits, of which 128 is the middle
  writeText(36, 'data')
  header.setUint32(40, size, true)
  const sound = new Blob([header, new Uint8Array(size).fill(128)], { type: 'audio/wav' })
  const audio = new Audio(URL.createObjectURL(sound))
  audio.loop = true
  return audio
}

/** Notes what the phone would show, and sends the commands that a test gives. */
export class FakeMediaControls extends MediaControls {
  shown: { readonly item: MediaItem; readonly isPlaying: boolean } | undefined
  #listener: (command: MediaCommand) => void = () => {}

  show(item: MediaItem, isPlaying: boolean) {
    this.shown = { item, isPlaying }
  }

  hide() {
    this.shown = undefined
  }

  onCommand(listener: (command: MediaCommand) => void): Off {
    this.#listener = listener
    return () => {
      this.#listener = () => {}
    }
  }

  send(command: MediaCommand) {
    this.#listener(command)
  }
}
