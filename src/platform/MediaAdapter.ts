import { Store } from '#/base/Store'

/**
 * "buffering": the data doesn't come fast enough. "waiting": it doesn't come at all, and it goes on by itself with the
 * network. "completed": it was heard to its end, and begins anew when it is played.
 */
export type MediaStatus = 'idle' | 'loading' | 'buffering' | 'waiting' | 'playing' | 'paused' | 'completed' | 'failed'

export interface MediaState {
  readonly status: MediaStatus
  /** Several times a second while it plays. */
  readonly positionMs: number
  /** Absent while nobody knows it, as with a stream. */
  readonly durationMs?: number
  /** Whether all of it has come, so that it needs no network any more. */
  readonly isWhole?: boolean
}

export const idleMedia: MediaState = { status: 'idle', positionMs: 0, durationMs: undefined, isWhole: false }

/** Whether the learner wants to hear it, and will unless something fails. */
export const isUnderway = (status: MediaStatus) =>
  status === 'playing' || status === 'buffering' || status === 'waiting'

/** Whether the learner has to wait for more of it. */
export const isAwaited = (status: MediaStatus) => status === 'loading' || status === 'buffering' || status === 'waiting'

/** Plays one long sound or film after the other, from wherever it knows how to. */
export abstract class MediaAdapter extends Store<MediaState> {
  /** What is seen of it, if it has a picture. */
  abstract readonly surface: Element | undefined
  #isHeld = false
  protected isWanted = false

  constructor() {
    super(idleMedia)
  }

  /** The place at this very moment, to follow word by word. */
  get positionMs(): number {
    return this.state.positionMs
  }

  /** Ends when it can be played, and is at rest then; also when another one took its place. Fails with a SoundError. */
  abstract load(source: string | Blob, positionMs?: number): Promise<void>
  abstract seek(positionMs: number): void
  /** 1 is normal. It holds for what is loaded later, too. */
  abstract setSpeed(speed: number): void
  /** Lets go of what was loaded. */
  abstract close(): void
  protected abstract start(): Promise<void>
  protected abstract rest(): void

  /** Ends when it is heard, or paused again meanwhile. Fails with a SoundError, and rests then. */
  async play(): Promise<void> {
    this.isWanted = true
    if (this.#isHeld) return this.update({ status: 'playing' })
    try {
      await this.start()
    } catch (exception) {
      this.isWanted = false
      this.report({ status: 'paused' })
      throw exception
    }
  }

  pause() {
    this.isWanted = false
    if (this.#isHeld && isUnderway(this.state.status)) this.update({ status: 'paused' })
    else this.rest()
  }

  /** Silent while something short is heard. The status stays, so that the learner can pause it meanwhile. */
  hold(isHeld: boolean) {
    if (isHeld === this.#isHeld) return
    this.#isHeld = isHeld
    if (!this.isWanted) return
    if (isHeld) this.rest()
    else this.play().catch(() => {}) // it rests then, and shows so
  }

  /** What the medium says of itself. */
  protected report(change: Partial<MediaState>) {
    const isPaused = change.status === 'paused'
    if (isPaused && this.isWanted && this.#isHeld) return this.update({ ...change, status: this.state.status })
    if (isPaused) this.isWanted = false // a call came in, or the headphones were pulled out
    this.update(change)
  }
}

/** Does what a test says, when it says so. */
export class FakeMedia extends MediaAdapter {
  readonly surface = undefined
  readonly calls: string[] = []
  /** With what the next attempt to play fails. */
  problem: Error | undefined
  /** Those who wait for `load`, by their source. */
  readonly #loads = new Map<string, (error?: Error) => void>()
  #newest = ''

  load(source: string | Blob, positionMs = 0): Promise<void> {
    const name = String(source)
    this.#newest = name
    this.calls.push(`load ${name} at ${positionMs}`)
    this.isWanted = false
    this.tell({ ...idleMedia, status: 'loading', positionMs })
    return new Promise((resolve, reject) =>
      this.#loads.set(name, (error) => {
        if (error) reject(error)
        else resolve()
      }),
    )
  }

  /** The source is there, or can't be had. */
  async settle(source: string, { durationMs = 60_000, error }: { durationMs?: number; error?: Error } = {}) {
    if (source === this.#newest) this.tell(error ? { status: 'failed' } : { status: 'paused', durationMs })
    this.#loads.get(source)?.(error)
    this.#loads.delete(source)
    await new Promise((resolve) => setTimeout(resolve))
  }

  protected async start() {
    this.calls.push('play')
    const { problem } = this
    this.problem = undefined
    if (problem) throw problem
    if (this.state.status === 'completed') this.tell({ positionMs: 0 })
    this.tell({ status: 'playing' })
  }

  protected rest() {
    this.calls.push('pause')
    if (this.state.status === 'playing') this.tell({ status: 'paused' })
  }

  seek(positionMs: number) {
    this.calls.push(`seek ${positionMs}`)
    this.tell({ positionMs, ...(this.state.status === 'completed' && { status: 'paused' }) })
  }

  setSpeed(speed: number) {
    this.calls.push(`speed ${speed}`)
  }

  close() {
    this.calls.push('close')
    this.isWanted = false
    this.tell(idleMedia)
  }

  /** What happens to the medium. */
  tell(change: Partial<MediaState>) {
    this.report(change)
  }
}
