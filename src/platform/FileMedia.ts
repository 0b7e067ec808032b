import { Clock } from '#/base/Clock'
import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { Device } from './Device'
import { idleMedia, isUnderway, MediaAdapter, type MediaStatus } from './MediaAdapter'
import { openInTap } from './openInTap'
import { SoundError } from './SoundPlayer'
import { waitForNetwork } from './waitForNetwork'

/** A file that ends so much before its length was cut off. */
const cutOffMs = 1000

/** Files of sound and films, one after the other in the same element. */
export class FileMedia extends MediaAdapter {
  static open = ({ get }: Services) => new FileMedia(get(Device), get(Clock))

  readonly surface = document.createElement('video')
  /** Ends with what is loaded. */
  #turn = new AbortController()
  #address = ''
  /** While nothing can be asked of the element: the file is on its way, or comes back after a tunnel. */
  #isOpening = false
  /** Where the data ended the last time. */
  #brokenAtMs: number | undefined

  constructor(
    private readonly device: Pick<Device, 'network' | 'onNetwork'>,
    private readonly clock: Pick<Clock, 'after'>,
  ) {
    super()
    const video = this.surface
    video.playsInline = true
    openInTap(video)
    video.preload = 'auto'
    const changes = [
      'timeupdate',
      'play',
      'playing',
      'pause',
      'waiting',
      'canplay',
      'seeked',
      'durationchange',
      'ended',
      'progress',
      'suspend',
    ]
    for (const change of changes) video.addEventListener(change, () => this.#follow())
    video.addEventListener('error', () => this.#break())
  }

  override get positionMs() {
    return this.#isReady ? this.surface.currentTime * 1000 : this.state.positionMs
  }

  async load(source: string | Blob, positionMs = 0) {
    this.close()
    const { signal } = this.#turn
    this.#address = typeof source === 'string' ? source : URL.createObjectURL(source)
    this.update({ status: 'loading', positionMs })
    try {
      await this.#open(signal)
      this.#follow()
    } catch (exception) {
      if (signal.aborted) return
      this.update({ status: 'failed' })
      throw exception
    }
  }

  protected async start() {
    if (!this.#isReady) {
      if (this.state.status === 'paused') this.report({ status: 'waiting' }) // it broke off meanwhile
      return
    }
    const { signal } = this.#turn
    try {
      await this.surface.play()
    } catch (exception) {
      const { name, message } = exception as DOMException
      if (signal.aborted || name === 'AbortError' || !this.#isReady) return
      throw new SoundError(name === 'NotAllowedError' ? 'not-allowed' : 'unreadable', message)
    }
  }

  protected rest() {
    if (this.#isReady) this.surface.pause()
    else if (this.state.status === 'waiting') this.report({ status: 'paused' })
  }

  seek(positionMs: number) {
    if (this.#isReady) this.surface.currentTime = positionMs / 1000 // first, for those who look where it is when they are told
    this.update({ positionMs })
  }

  setSpeed(speed: number) {
    this.surface.defaultPlaybackRate = speed // an element goes back to it when it has loaded
    this.surface.playbackRate = speed
  }

  close() {
    this.#turn.abort()
    this.#turn = new AbortController()
    this.isWanted = false
    this.#isOpening = false
    this.#brokenAtMs = undefined
    if (!this.#address) return
    URL.revokeObjectURL(this.#address)
    this.#address = ''
    this.surface.pause()
    this.surface.removeAttribute('src')
    this.surface.load() // lets go of the file, or ends the stream
    this.update(idleMedia)
  }

  get #isReady() {
    return this.#address !== '' && !this.#isOpening
  }

  /** Fails when nothing can be read there. */
  async #open(signal: AbortSignal) {
    const video = this.surface
    this.#isOpening = true
    await new Promise<void>((resolve, reject) => {
      const listen = (event: string, listener: () => void) =>
        video.addEventListener(event, listener, { once: true, signal })
      listen('loadeddata', resolve)
      listen('error', () => reject(new SoundError('unreadable', video.error?.message)))
      signal.addEventListener('abort', () => resolve())
      video.src = this.#address
      video.currentTime = this.state.positionMs / 1000 // where it begins, since nothing is loaded yet
    })
    if (!signal.aborted) this.#isOpening = false
  }

  #follow() {
    if (!this.#isReady || this.state.status === 'failed') return
    const { currentTime, duration, paused, ended, seeking, readyState, buffered } = this.surface
    const positionMs = currentTime * 1000
    // Browsers take a connection that broke for the end of the file.
    if (ended && (this.state.durationMs ?? 0) - positionMs > cutOffMs) return this.#break()
    if (Number.isFinite(duration) && duration > 0) {
      const isWhole = buffered.length === 1 && buffered.start(0) === 0 && buffered.end(0) > duration - 0.1
      this.update({ durationMs: duration * 1000, isWhole })
    }
    const isShort = readyState < HTMLMediaElement.HAVE_FUTURE_DATA
    const playing: MediaStatus = !isShort ? 'playing' : this.device.network === 'none' ? 'waiting' : 'buffering'
    if (ended) this.isWanted = false
    const isSeeking = seeking && isUnderway(this.state.status) // it is silent for an instant only
    this.report({
      status: ended ? 'completed' : paused ? 'paused' : isSeeking ? this.state.status : playing,
      positionMs,
    })
  }

  /** A file that ends in a tunnel goes on where it stood. */
  #break() {
    if (!this.#isReady) return
    const { positionMs } = this.state
    logWarning(`Media broke off at ${positionMs} ms: ${this.surface.error?.message ?? 'too short'}`)
    const isOnPhone = this.#address.startsWith('blob:')
    if (isOnPhone || (this.device.network !== 'none' && this.#brokenAtMs === positionMs)) {
      this.isWanted = false
      return this.update({ status: 'failed' })
    }
    this.#brokenAtMs = positionMs
    this.#isOpening = true
    this.report({ status: this.isWanted ? 'waiting' : 'paused' })
    void this.#resume(this.#turn.signal)
  }

  async #resume(signal: AbortSignal) {
    const open = () =>
      this.#open(signal).then(
        () => true,
        () => false,
      )
    while (this.device.network === 'none' || !(await open())) {
      if (!signal.aborted) await waitForNetwork(this.device, this.clock, signal)
      if (signal.aborted) return
    }
    if (signal.aborted) return
    if (this.isWanted)
      await this.play().catch(() => {}) // it rests then, and shows so
    else this.#follow()
  }
}
