import type { Clock } from '#/base/Clock'
import type { Off } from '#/base/Store'
import type { ByteStream } from './Files'
import { openInTap } from './openInTap'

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
  /** The same for all sounds, since it has to be opened by a tap. */
  readonly #audio = new Audio()
  /** Ends with the sound. */
  #turn = new AbortController()

  constructor() {
    super()
    openInTap(this.#audio)
  }

  async play(sound: Sound, { speed = 1, onStart = () => {} }: SoundOptions = {}) {
    this.stop()
    const audio = this.#audio
    const { signal } = this.#turn
    const address = typeof sound === 'string' ? sound : URL.createObjectURL(await asSource(sound))
    try {
      return await new Promise<boolean>((resolve, reject) => {
        if (signal.aborted) return resolve(false)
        signal.addEventListener('abort', () => resolve(false))
        const listen = (event: string, listener: () => void) => audio.addEventListener(event, listener, { signal })
        listen('ended', () => resolve(true))
        // A call came in, or the headphones were pulled out. The end of the sound before may still be told as well.
        listen('pause', () => audio.paused && !audio.ended && resolve(false))
        listen('error', () => reject(new SoundError('unreadable', audio.error?.message)))
        audio.defaultPlaybackRate = speed // a player goes back to it when it has loaded
        audio.src = address
        audio.play().then(onStart, ({ name, message }: DOMException) => {
          if (name !== 'AbortError')
            reject(new SoundError(name === 'NotAllowedError' ? 'not-allowed' : 'unreadable', message))
        })
      })
    } finally {
      if (!signal.aborted) this.stop()
      if (typeof sound !== 'string') URL.revokeObjectURL(address)
    }
  }

  stop() {
    this.#turn.abort()
    this.#turn = new AbortController()
    this.#audio.pause()
    this.#audio.removeAttribute('src')
    this.#audio.load() // lets go of the file, or ends the stream
  }
}

const mp3 = 'audio/mpeg'

/** Firefox plays no MP3 that is still coming, and iPhones play nothing of the kind: they wait for its end. */
async function asSource(sound: Blob | ByteStream): Promise<Blob | MediaSource> {
  if (sound instanceof Blob) return sound
  if (!('MediaSource' in globalThis && MediaSource.isTypeSupported(mp3)))
    try {
      return new Blob([await new Response(sound).arrayBuffer()], { type: mp3 })
    } catch (error) {
      throw new SoundError('unreadable', String(error))
    }
  const media = new MediaSource()
  media.onsourceopen = async () => {
    const buffer = media.addSourceBuffer(mp3)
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
