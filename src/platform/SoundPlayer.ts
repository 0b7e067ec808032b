import type { Clock } from '#/base/Clock'
import type { Off } from '#/base/Store'
import type { ByteStream } from './Files'

/** An address, a file at hand, or an MP3 that is still coming. */
export type Sound = string | Blob | ByteStream

export interface SoundOptions {
  /** 1 is normal; the pitch stays. */
  readonly speed?: number
  /** Called when it can be heard. */
  readonly onStart?: () => void
}

/** Why there is silence: the browser allows no sound before the first tap, the sound is damaged, or nobody speaks this. */
export type SoundProblem = 'not-allowed' | 'unreadable' | 'no-voice'

export class SoundError extends Error {
  override readonly name = 'SoundError'

  constructor(
    readonly code: SoundProblem,
    message: string = code,
  ) {
    super(message)
  }
}

/** Plays one sound at a time. */
export abstract class SoundPlayer {
  /**
   * Ends with the sound: true when it was heard to its end, false when it was stopped or another one took its place.
   * Fails with a SoundError.
   */
  abstract play(sound: Sound, options?: SoundOptions): Promise<boolean>
  abstract stop(): void
}

export class BrowserSoundPlayer extends SoundPlayer {
  #stop: Off = () => {}

  async play(sound: Sound, { speed = 1, onStart = () => {} }: SoundOptions = {}) {
    this.stop()
    const address = typeof sound === 'string' ? sound : URL.createObjectURL(asSource(sound))
    const audio = new Audio(address)
    audio.defaultPlaybackRate = speed // a player goes back to it when it has loaded
    audio.playbackRate = speed
    try {
      return await new Promise<boolean>((resolve, reject) => {
        this.#stop = () => {
          audio.pause()
          resolve(false)
        }
        audio.onended = () => resolve(true)
        // A call came in, or the headphones were pulled out.
        audio.onpause = () => audio.ended || resolve(false)
        audio.onerror = () => reject(new SoundError('unreadable', audio.error?.message))
        audio.play().then(onStart, ({ name, message }: DOMException) => {
          if (name !== 'AbortError')
            reject(new SoundError(name === 'NotAllowedError' ? 'not-allowed' : 'unreadable', message))
        })
      })
    } finally {
      audio.onerror = null
      audio.removeAttribute('src')
      audio.load() // lets go of the file, or ends the stream
      if (typeof sound !== 'string') URL.revokeObjectURL(address)
    }
  }

  stop() {
    this.#stop()
  }
}

function asSource(sound: Blob | ByteStream): Blob | MediaSource {
  if (sound instanceof Blob) return sound
  const media = new MediaSource()
  media.onsourceopen = async () => {
    const buffer = media.addSourceBuffer('audio/mpeg')
    try {
      for await (const piece of sound) {
        const isTaken = new Promise((resolve) => buffer.addEventListener('updateend', resolve, { once: true }))
        buffer.appendBuffer(piece)
        await isTaken
      }
      media.endOfStream()
    } catch {
      if (media.readyState === 'open') media.endOfStream('network') // else it was stopped meanwhile
    }
  }
  return media
}

/** Silent sounds that each last a second of a test's clock. */
export class FakeSoundPlayer extends SoundPlayer {
  readonly played: { readonly sound: Sound; readonly speed: number }[] = []
  /** What the next sounds fail with. */
  readonly failures: SoundProblem[] = []
  #stop: Off = () => {}

  constructor(private readonly clock: Pick<Clock, 'after'>) {
    super()
  }

  play(sound: Sound, { speed = 1, onStart = () => {} }: SoundOptions = {}) {
    this.stop()
    const failure = this.failures.shift()
    return new Promise<boolean>((resolve, reject) => {
      const start = this.clock.after(0, () => {
        if (failure) return reject(new SoundError(failure))
        this.played.push({ sound, speed })
        onStart()
      })
      const end = this.clock.after(1000 / speed, () => resolve(true))
      this.#stop = () => {
        start()
        end()
        resolve(false)
      }
    })
  }

  stop() {
    this.#stop()
  }
}
