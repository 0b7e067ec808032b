import { type Off, Store } from '#/base/Store'

interface State {
  readonly status: 'loading' | 'playing' | 'paused' | 'failed'
  readonly positionMs: number
  /** Null while nobody knows it, as with a stream. */
  readonly durationMs: number | null
}

const start: State = { status: 'loading', positionMs: 0, durationMs: null }

/** Plays one film in a video element of the page. At its end it goes back to the start and rests. */
export class VideoPlayer extends Store<State> {
  #video: HTMLVideoElement | undefined

  constructor() {
    super(start)
  }

  get isReady(): boolean {
    return this.state.status === 'playing' || this.state.status === 'paused'
  }

  /** Plays it as soon as it can. The answer ends that. */
  open(video: HTMLVideoElement, address: string): Off {
    const listening = new AbortController()
    const on = (events: string[], listener: () => void) => {
      for (const event of events) video.addEventListener(event, listener, { signal: listening.signal })
    }
    this.#video = video
    this.update(start)
    on(['loadeddata'], () => {
      this.update({ status: 'paused' })
      this.#play()
    })
    on(['loadedmetadata', 'durationchange'], () => {
      const durationMs = video.duration * 1000
      this.update({ durationMs: Number.isFinite(durationMs) && durationMs > 0 ? durationMs : null })
    })
    on(['timeupdate', 'seeking'], () => this.update({ positionMs: video.currentTime * 1000 }))
    on(['play', 'pause'], () => this.isReady && this.update({ status: video.paused ? 'paused' : 'playing' }))
    on(['ended', 'seeked'], () => {
      if (!video.ended) return
      video.pause()
      video.currentTime = 0
    })
    on(['error'], () => this.update({ status: 'failed' }))
    video.src = address
    return () => {
      listening.abort()
      this.#video = undefined
      video.pause()
      video.removeAttribute('src')
      video.load() // lets go of the file, or ends the stream
    }
  }

  playOrPause() {
    if (this.state.status === 'playing') this.pause()
    else if (this.state.status === 'paused') this.#play()
  }

  pause() {
    this.#video?.pause()
  }

  /** @param share of the whole length, from 0 to 1. */
  seek(share: number) {
    const { durationMs } = this.state
    if (this.#video && this.isReady && durationMs) this.#video.currentTime = (share * durationMs) / 1000
  }

  #play() {
    // Refused before the first tap, or paused again at once: it rests, and the button shows so.
    this.#video?.play().catch(() => {})
  }
}
