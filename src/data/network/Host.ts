import type { Clock } from '#/base/Clock'
import { logWarning } from '#/base/log'
import type { Off } from '#/base/Store'

/** So long a host may say nothing, while somebody waits for it, before it is asked for a sign of life. */
const doubtMs = 2000
/** So long the sign may take: on a slow network every answer takes two seconds. */
const signMs = 3000
/** Between two questions while a server thinks about a long answer. */
const thinkingMs = 10_000
/** Between two questions to a silent host: all goes on soon after the network has come back. */
const retryMs = 2500
/** Where others answer, it is the host that is gone, maybe for good: after so long, the pause grows with its silence. */
const patienceMs = 60_000
/** While nobody sees the app, whoever wants something from a silent host has it asked, and waits a moment for its sign. */
const freshMs = 3000
const glanceMs = 1000

interface App {
  readonly clock: Pick<Clock, 'after' | 'ticks' | 'wait'>
  /** While the app isn't seen, a silent host is only asked when somebody wants something from it. */
  readonly isSeen: () => boolean
  /** Whether any host has answered since then, by the clock's ticks. */
  readonly isNetworkAlive: (since: number) => boolean
  /** Ends with any answer of the host. */
  readonly ask: () => Promise<unknown>
  /** The host was silent and answers again. */
  readonly onReturn: () => void
}

/**
 * Whether a host answers at all. A network that connects and then brings nothing looks like a slow server, and each request
 * would find out by itself, one time-out after the other. Here the first one finds out for all.
 */
export class Host {
  /** Told when nobody answers: one for each request on its way. */
  readonly #waiting = new Set<() => void>()
  #isSilent = false
  #isInDoubt = false
  /** How often something came from there. */
  #signs = 0
  #heardAt = Number.NEGATIVE_INFINITY
  #quietSince = 0
  #silentSince = 0
  #signMs = signMs
  #askedAt = Number.NEGATIVE_INFINITY
  #nextLookAt = Number.POSITIVE_INFINITY
  #stopLooking: Off = () => {}
  #stopRetrying: Off = () => {}

  constructor(
    private readonly name: string,
    private readonly app: App,
  ) {}

  /** When something came from there the last time. */
  get heardAt() {
    return this.#heardAt
  }

  /** Whether it is no use to send anything. Mostly takes no time, and never more than a second. */
  async isSilent(): Promise<boolean> {
    const { clock } = this.app
    if (this.#isSilent && clock.ticks() - this.#askedAt >= freshMs)
      await Promise.race([this.#askForSign(), clock.wait(glanceMs)])
    return this.#isSilent
  }

  /** For the time until an answer comes: calls back when there will be none. */
  await(onSilence: () => void): Off {
    const tell = () => onSilence()
    if (this.#waiting.size === 0) this.#quietSince = this.app.clock.ticks()
    this.#waiting.add(tell)
    this.#lookAfter(doubtMs)
    return () => void this.#waiting.delete(tell)
  }

  /** For work that would go on trying: fails as soon as nobody answers. */
  async untilSilence<Value>(work: Promise<Value>): Promise<Value> {
    let stopAwaiting: Off = () => {}
    const silence = new Promise<never>((_, reject) => {
      stopAwaiting = this.await(() => reject(new Error(`${this.name} does not answer`)))
    })
    try {
      return await Promise.race([work, silence])
    } finally {
      stopAwaiting()
    }
  }

  /** Something came from there. */
  heard() {
    this.#signs++
    this.#heardAt = this.app.clock.ticks()
    this.#quietSince = this.#heardAt
    if (!this.#isSilent) return
    this.#end()
    logWarning(`${this.name} answers again`)
    this.app.onReturn()
  }

  /**
   * A request failed at once, though the phone has a network. Where nobody can be reached at all, that network is one that
   * brings nothing, and everybody is to learn of its return.
   */
  missed() {
    if (!this.#isSilent && !this.#isInDoubt) void this.#givesSign()
  }

  /** The network is another one: what was found out in the one before says nothing of it. */
  forget() {
    this.#signs++
    this.#quietSince = this.app.clock.ticks()
    this.#signMs = signMs
    this.#end()
  }

  #end() {
    this.#isSilent = false
    this.#stopRetrying()
  }

  #lookAfter(pauseMs: number) {
    const { clock } = this.app
    const at = clock.ticks() + pauseMs
    if (at >= this.#nextLookAt) return
    this.#nextLookAt = at
    this.#stopLooking()
    this.#stopLooking = clock.after(pauseMs, () => {
      this.#nextLookAt = Number.POSITIVE_INFINITY
      void this.#look()
    })
  }

  async #look() {
    const { clock } = this.app
    if (this.#waiting.size === 0 || this.#isInDoubt) return
    const quietMs = clock.ticks() - this.#quietSince
    if (quietMs < doubtMs) return this.#lookAfter(doubtMs - quietMs)
    if (await this.#givesSign()) this.#lookAfter(thinkingMs)
  }

  /** A host that gives none is silent from now on. */
  async #givesSign(): Promise<boolean> {
    const signs = this.#signs
    this.#isInDoubt = true
    await Promise.race([this.#askForSign(), this.app.clock.wait(this.#signMs)])
    this.#isInDoubt = false
    if (signs !== this.#signs) return true
    this.#fallSilent()
    return false
  }

  #fallSilent() {
    logWarning(`${this.name} does not answer`)
    this.#isSilent = true
    this.#silentSince = this.app.clock.ticks()
    this.#askedAt = this.#silentSince
    this.#retryLater()
    const waiting = [...this.#waiting]
    this.#waiting.clear()
    for (const tell of waiting) tell()
  }

  #retryLater() {
    const { clock, isSeen, isNetworkAlive } = this.app
    const growth = isNetworkAlive(this.#silentSince) ? (clock.ticks() - this.#silentSince) / patienceMs : 1
    this.#stopRetrying()
    this.#stopRetrying = clock.after(retryMs * Math.max(1, growth), () => {
      this.#retryLater()
      if (isSeen()) void this.#askForSign()
    })
  }

  async #askForSign() {
    const { clock, ask } = this.app
    const askedAt = clock.ticks()
    this.#askedAt = askedAt
    try {
      await ask()
    } catch {
      return // no sign
    }
    // Slower than any network should be, but it works: from now on it gets the time that it needs.
    this.#signMs = Math.max(this.#signMs, 2 * (clock.ticks() - askedAt))
    this.heard()
  }
}
