import { Clock } from '#/base/Clock'
import { logHandle, logInfo, logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import type { Off } from '#/base/Store'
import { Device } from './Device'
import type { FrameCommand, FrameNews, FramePlayer } from './framePlayers'
import { idleMedia, isUnderway, MediaAdapter } from './MediaAdapter'
import { SiteFrame } from './SiteFrame'
import { SoundError } from './SoundPlayer'
import { waitForNetwork } from './waitForNetwork'

/** Some players say nothing when the browser refuses to let them begin. */
const patienceMs = 5000
/** So long after a command, a player may still tell of what was before it. */
const reactionMs = 1200
/** A film whose place doesn't change for so long waits for its data. */
const stillMs = 1000
/** A film that ends so much before its length was cut off. */
const cutOffMs = 1000
/** How exactly a player goes where it is sent. */
const exactMs = 150

/** Films of another site, in the site's own player, which lies in a frame and is steered by messages. */
export class FrameMedia extends MediaAdapter {
  static open = ({ get }: Services, player: FramePlayer) => new FrameMedia(player, get(Device), get(Clock))

  /** The frame itself is another one for each film: a second address would be a step of the browser's history. */
  readonly surface = document.createElement('div')
  #frame: SiteFrame | undefined
  /** Ends with what is loaded. */
  #turn = new AbortController()
  #speed = 1
  /** While it hears nothing: its page is on its way, or comes back after a tunnel. */
  #isOpening = false
  /** What the player was told last, and when: its news are compared with that. */
  #isSounding = false
  #commandedAt = Number.NEGATIVE_INFINITY
  #hasStarted = false
  /** Where it was sent, until it is there. Seeking starts some players, so a film that hasn't begun is sent when it begins. */
  #goal: { readonly positionMs: number; readonly since: number } | undefined
  /** The newest status that the player told, and when its place changed last. */
  #told: FrameNews['status']
  #movedAt = 0
  #settled: PromiseWithResolvers<void> | undefined
  #callOff: Off = () => {}
  #brokenAtMs: number | undefined

  constructor(
    private readonly player: FramePlayer,
    private readonly device: Pick<Device, 'network' | 'onNetwork'>,
    private readonly clock: Pick<Clock, 'ticks' | 'after' | 'every'>,
  ) {
    super()
    let before = this.state.status
    this.subscribe(() => {
      const { status, positionMs } = this.state
      if (status !== before) logInfo(`adapter.state ${before} -> ${status} at ${Math.round(positionMs)} ms`, player)
      before = status
    })
  }

  /** Players tell only now and then where they are. */
  override get positionMs() {
    const { status, positionMs } = this.state
    if (status !== 'playing' || this.#told !== 'playing' || this.#goal) return positionMs
    return positionMs + Math.min(stillMs, this.clock.ticks() - this.#movedAt) * this.#speed
  }

  async load(source: string | Blob, positionMs = 0) {
    this.close()
    const { signal } = this.#turn
    this.update({ status: 'loading', positionMs })
    try {
      await this.#open(String(source), signal)
      if (!signal.aborted) this.update({ status: 'paused' })
    } catch (exception) {
      if (signal.aborted) return
      logHandle(exception, `adapter.initialize failed url=${source}`, this.player)
      this.close()
      this.update({ status: 'failed', positionMs })
      throw exception
    }
  }

  protected async start() {
    if (this.#isOpening) {
      if (this.state.status === 'paused') this.report({ status: 'waiting' }) // it broke off meanwhile
      return
    }
    if (this.state.status === 'completed') this.seek(0)
    this.#settled?.resolve()
    const settled = Promise.withResolvers<void>()
    this.#settled = settled
    if (this.#goal && !this.#hasStarted) this.#command('seek', this.#goal.positionMs)
    this.#isSounding = true
    this.#command('play')
    const callOff = this.clock.after(patienceMs, () => settled.reject(new SoundError('not-allowed')))
    try {
      await settled.promise
    } catch (exception) {
      this.#isSounding = false
      throw exception
    } finally {
      callOff()
    }
  }

  protected rest() {
    const { positionMs } = this
    this.#isSounding = false
    if (!this.#isOpening) this.#command('pause')
    this.#settled?.resolve()
    if (isUnderway(this.state.status)) this.report({ status: 'paused', positionMs })
  }

  seek(positionMs: number) {
    this.#goal = { positionMs, since: this.clock.ticks() }
    if (this.#told === 'completed') this.#told = 'paused' // not every player tells
    if (this.#hasStarted) this.#command('seek', positionMs)
    this.update({ positionMs, ...(this.state.status === 'completed' && { status: 'paused' }) })
  }

  setSpeed(speed: number) {
    const { speeds = [speed] } = this.player
    this.#speed = speeds.reduce((best, other) => (Math.abs(other - speed) <= Math.abs(best - speed) ? other : best))
    this.#frame?.send(this.player.say('speed', this.#speed))
  }

  close() {
    this.#turn.abort()
    this.#turn = new AbortController()
    this.#settled?.resolve()
    this.#callOff()
    this.isWanted = false
    this.#brokenAtMs = undefined
    if (!this.#frame) return
    this.#leave()
    this.update(idleMedia)
  }

  #leave() {
    this.#frame?.close()
    this.#frame = undefined
    this.#isOpening = false
    this.#isSounding = false
    this.#hasStarted = false
    this.#goal = undefined
    this.#told = undefined
  }

  /** Fails when the site doesn't answer, or can't play the film. */
  async #open(source: string, signal: AbortSignal) {
    const { positionMs } = this.state
    this.#leave()
    this.#isOpening = true
    if (positionMs > 0) this.#goal = { positionMs, since: 0 }
    const frame = new SiteFrame(source, this.player, this.clock, (news) => this.#hear(news))
    this.#frame = frame
    this.surface.append(frame.element)
    await frame.open()
    if (signal.aborted) return
    logInfo(`adapter.ready url=${source}`, this.player)
    this.#isOpening = false
    frame.send(this.player.say('speed', this.#speed))
  }

  #command(command: FrameCommand, value = 0) {
    this.#commandedAt = this.clock.ticks()
    logInfo(`adapter.${command} ${Math.round(value)}`, this.player)
    this.#frame?.send(this.player.say(command, value))
    this.#lookAgain()
  }

  #hear({ status, positionMs, durationMs, isRefused }: FrameNews) {
    if (durationMs !== undefined) this.update({ durationMs })
    if (isRefused) this.#settled?.reject(new SoundError('not-allowed'))
    if (status === 'playing') this.#hasStarted = true
    if (positionMs !== undefined && this.#isThere(positionMs)) {
      if (positionMs !== this.state.positionMs) this.#movedAt = this.clock.ticks()
      // Not every player tells that the data have come.
      if (positionMs > this.state.positionMs && this.#told === 'buffering' && !status) this.#told = 'playing'
      this.#goal = undefined
      this.update({ positionMs })
    }
    const isOld = status === 'completed' && this.#goal !== undefined // it was sent away from its end
    if (status !== undefined && status !== this.#told && !isOld) {
      this.#told = status
      this.#movedAt = this.clock.ticks()
    }
    this.#settle()
  }

  /** Whether the place is a new one, and not that from which the player was sent away. */
  #isThere(positionMs: number): boolean {
    if (!this.#goal) return true
    if (!this.#hasStarted) return false
    const elapsedMs = this.clock.ticks() - this.#goal.since
    const aheadMs = positionMs - this.#goal.positionMs
    return elapsedMs > reactionMs || (aheadMs > -exactMs && aheadMs < elapsedMs * this.#speed + exactMs)
  }

  /** Joins what the player does with what it was told to do. */
  #settle() {
    const told = this.#told
    if (this.#isOpening || told === undefined) return
    const { positionMs, durationMs = positionMs } = this.state
    // Browsers take a connection that broke for the end of the file.
    if (told === 'failed' || (told === 'completed' && durationMs - positionMs > cutOffMs)) return this.#break()
    const isGoing = told === 'playing' || told === 'buffering'
    if (isGoing !== this.#isSounding) {
      if (this.clock.ticks() - this.#commandedAt < reactionMs) {
        if (isGoing) this.#frame?.send(this.player.say('pause', 0)) // some begin by themselves when they are sent elsewhere
        return // else it has yet to hear
      }
      this.#isSounding = isGoing
      if (isGoing) this.isWanted = true // the learner has used the player's own button
    }
    if (isGoing) this.#settled?.resolve()
    if (told === 'completed') this.isWanted = false
    const isStill = isGoing && this.clock.ticks() - this.#movedAt >= stillMs
    const waiting = this.device.network === 'none' ? 'waiting' : 'buffering'
    this.report({ status: isStill ? waiting : isGoing ? 'playing' : told })
    if (isGoing) this.#lookAgain()
  }

  #lookAgain() {
    this.#callOff()
    this.#callOff = this.clock.after(reactionMs, () => this.#settle())
  }

  /** A film that ends in a tunnel is loaded anew after it, and goes on where it stood. */
  #break() {
    const { positionMs } = this.state
    logWarning(`adapter.playerError at ${positionMs} ms`, this.player)
    if (this.device.network !== 'none' && this.#brokenAtMs === positionMs) return this.#fail()
    this.#brokenAtMs = positionMs
    this.report({ status: this.isWanted ? 'waiting' : 'paused' })
    void this.#resume(this.#frame?.element.src ?? '', this.#turn.signal)
  }

  async #resume(source: string, signal: AbortSignal) {
    this.#isOpening = true
    while (this.device.network === 'none' && !signal.aborted) await waitForNetwork(this.device, this.clock, signal)
    if (signal.aborted) return
    try {
      await this.#open(source, signal)
    } catch {
      return this.#fail()
    }
    if (signal.aborted) return
    const { isWanted } = this
    this.update({ status: 'paused' })
    if (isWanted) await this.play().catch(() => {}) // it rests then, and shows so
  }

  #fail() {
    this.isWanted = false
    this.update({ status: 'failed' })
  }
}
