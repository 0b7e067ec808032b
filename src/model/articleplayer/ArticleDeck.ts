import type { Clock } from '#/base/Clock'
import { logHandle, logWarning } from '#/base/log'
import { Store } from '#/base/Store'
import type { Article } from '#/model/articles/Article'
import { idleMedia, isUnderway, type MediaAdapter, type MediaState } from '#/platform/MediaAdapter'
import { SoundError } from '#/platform/SoundPlayer'
import type { ArticlePlaybackContext, ArticlePlaybackMode, ArticleSources, PlaybackTarget } from './ArticleSources'

export interface DeckState extends MediaState {
  readonly mode?: ArticlePlaybackMode
  readonly isFilmMissing: boolean
  /** Whether it shall play as soon as it can. */
  readonly isWanted: boolean
}

export const emptyDeck: DeckState = { ...idleMedia, mode: undefined, isFilmMissing: false, isWanted: false }

interface LoadOptions {
  readonly context: ArticlePlaybackContext
  readonly positionMs?: number
  readonly isPlaying: boolean
}

interface Parts {
  readonly media: MediaAdapter
  /** The players of other sites. */
  readonly frames?: Partial<Record<ArticlePlaybackMode, MediaAdapter>>
  readonly sources: Pick<ArticleSources, 'resolve' | 'open' | 'keep' | 'giveUpFilm'>
  readonly clock: Pick<Clock, 'after'>
}

/** What hasn't come by then has failed for the learner who waits, who hears it nevertheless if it still comes. */
const patienceMs = 12_000
/** Who stopped so shortly before the end has heard it. */
const endMs = 1000

/**
 * Plays one article, from wherever its sound or film comes. The latest command counts; what comes late for an older one is
 * dropped. Commands answer whether the article can be heard.
 */
export class ArticleDeck extends Store<DeckState> {
  /** What was asked for last. */
  #order: { readonly article: Article; readonly context: ArticlePlaybackContext } | undefined
  /** What can be played; nothing while it is on its way. */
  #loaded: PlaybackTarget | undefined
  /** What is on its way. */
  #coming: { readonly key: string; readonly startMs: number; readonly arrival: Promise<void> } | undefined
  /** What plays it. */
  #media: MediaAdapter
  /** Ends with the next load. */
  #turn = 0
  #speed = 1

  constructor(private readonly parts: Parts) {
    super(emptyDeck)
    this.#media = parts.media
    for (const media of this.#allMedia) media.subscribe(() => media === this.#media && this.#follow())
  }

  /** It has to stay in the document: browsers pause what is taken out. */
  get surface(): Element | undefined {
    return this.#media.surface
  }

  /** The place at this very moment. */
  get positionMs(): number {
    return this.#loaded ? this.#media.positionMs : this.state.positionMs
  }

  /** Where it goes on another time. */
  get restartMs(): number {
    const { status, positionMs, durationMs = Number.POSITIVE_INFINITY } = this.state
    return status === 'completed' || positionMs > durationMs - endMs ? 0 : positionMs
  }

  get speed() {
    return this.#speed
  }

  get isGoingOn(): boolean {
    const { status, isWanted } = this.state
    return isUnderway(status) || (status === 'loading' && isWanted)
  }

  /** Whether it is heard now or later, unless the learner pauses it: also what seems to have failed and is only late. */
  get willBeHeard(): boolean {
    return this.isGoingOn || (this.#coming !== undefined && this.state.isWanted)
  }

  /** Whether it can be played without being loaded. */
  get isReady(): boolean {
    return this.#loaded !== undefined && this.state.status !== 'failed'
  }

  /** What is loaded already, or on its way in good time, needn't come again, and goes on where it is unless a place is given. */
  async load(article: Article, { context, positionMs, isPlaying }: LoadOptions): Promise<boolean> {
    const turn = ++this.#turn
    const isOvertaken = () => turn !== this.#turn
    this.update({ isWanted: isPlaying })
    if (article.id !== this.#order?.article.id) this.#expect(positionMs ?? 0)
    this.#order = { article, context }
    let target: PlaybackTarget | undefined
    try {
      target = await this.parts.sources.resolve(article, context)
      if (isOvertaken()) return true
      if (this.isReady && this.#loaded?.key === target.key) {
        this.update({ mode: target.mode })
        if (positionMs !== undefined) this.seek(positionMs)
      } else {
        // What is late may hang in a dead connection: another wish asks anew.
        if (this.#coming?.key === target.key && this.state.status !== 'failed') {
          if (positionMs !== undefined) this.update({ positionMs })
        } else {
          this.#expect(positionMs ?? this.restartMs)
          this.#choose(target)
          const source = await this.parts.sources.open(article, target)
          if (isOvertaken()) return true
          const startMs = this.state.positionMs
          this.#coming = { key: target.key, startMs, arrival: this.#media.load(source, startMs) }
        }
        const { startMs, arrival } = this.#coming
        const isInTime = await this.#inTime(arrival)
        if (isOvertaken()) return true
        if (!isInTime) return this.#goOnLate(article, target, arrival)
        if (this.state.positionMs !== startMs) this.#media.seek(this.state.positionMs) // chosen meanwhile
        this.#take(article, target)
      }
      return this.state.isWanted ? await this.play() : true
    } catch (exception) {
      if (isOvertaken()) return true
      logHandle(exception, 'ArticlePlayer: Failed to load article')
      if (target && this.parts.sources.giveUpFilm(article, target)) return this.#loadAgain()
      return this.#fail()
    }
  }

  /** Shows it at rest. Who plays it hears it at once where the phone has the sound. */
  async prepare(article: Article, context: ArticlePlaybackContext, positionMs: number): Promise<void> {
    const turn = ++this.#turn
    this.#order = { article, context }
    this.#expect(positionMs)
    this.update({ status: 'idle', isWanted: false })
    try {
      const target = await this.parts.sources.resolve(article, context)
      const source = await this.parts.sources.open(article, target)
      if (turn !== this.#turn || typeof source === 'string') return
      this.#choose(target)
      await this.#media.load(source, positionMs)
      if (turn !== this.#turn) return
      this.#take(article, target)
    } catch (exception) {
      logHandle(exception, 'The sound of an article is not prepared')
    }
  }

  /** A browser that allows no sound yet leaves it paused. */
  async play(): Promise<boolean> {
    this.update({ isWanted: true })
    if (!this.#loaded) return this.state.status === 'loading' // it plays as soon as it can
    const turn = this.#turn
    try {
      await this.#media.play()
      return true
    } catch (exception) {
      if (turn !== this.#turn) return true
      this.update({ isWanted: false })
      if (exception instanceof SoundError && exception.code === 'not-allowed') return true
      logHandle(exception, 'ArticlePlayer: Failed to play')
      return this.#fail()
    }
  }

  pause() {
    this.update({ isWanted: false })
    if (this.#loaded) this.#media.pause()
  }

  seek(positionMs: number) {
    if (this.#loaded) this.#media.seek(positionMs)
    else this.update({ positionMs })
  }

  hold(isHeld: boolean) {
    for (const media of this.#allMedia) media.hold(isHeld)
  }

  setSpeed(speed: number) {
    this.#speed = speed
    for (const media of this.#allMedia) media.setSpeed(speed)
  }

  clear() {
    this.#turn++
    this.#order = undefined
    this.#unload()
    this.update(emptyDeck)
  }

  /** Nothing of the one before is heard or seen any more. */
  #expect(positionMs: number) {
    this.#unload()
    this.update({ status: 'loading', positionMs, durationMs: undefined })
  }

  /** It is seen, if there is a picture, while it comes. */
  #choose({ mode, isFilmMissing = false }: PlaybackTarget) {
    this.#media = this.parts.frames?.[mode] ?? this.parts.media
    this.update({ mode, isFilmMissing })
  }

  /** Another site's film gives way to the article's own sound. All else may only be slow: it is heard when it comes. */
  #goOnLate(article: Article, target: PlaybackTarget, arrival: Promise<void>): Promise<boolean> | boolean {
    logWarning(`ArticlePlayer: ${article.id} does not come`)
    if (this.parts.sources.giveUpFilm(article, target)) return this.#loadAgain()
    this.update({ status: 'failed' })
    const turn = this.#turn
    const end = (run: () => unknown) => () => void (turn === this.#turn && run())
    const takeLate = () => {
      this.update({ status: 'loading' })
      void this.#loadAgain()
    }
    arrival.then(
      end(takeLate),
      end(() => this.#fail()),
    )
    return false
  }

  #take(article: Article, target: PlaybackTarget) {
    this.#coming = undefined
    this.#loaded = target
    this.#follow()
    this.#keep(article, target)
  }

  #unload() {
    this.#loaded = undefined
    this.#coming = undefined
    this.#media.close()
  }

  /** The same in another way, where it stands. */
  #loadAgain(): Promise<boolean> | boolean {
    if (!this.#order) return false
    const { positionMs, isWanted } = this.state
    return this.load(this.#order.article, { context: this.#order.context, positionMs, isPlaying: isWanted })
  }

  #fail(): false {
    this.#unload()
    this.update({ status: 'failed', isWanted: false })
    return false
  }

  #inTime(arrival: Promise<void>): Promise<boolean> {
    return new Promise((resolve, reject) => {
      const callOff = this.parts.clock.after(patienceMs, () => resolve(false))
      arrival.then(() => resolve(true), reject).finally(callOff)
    })
  }

  #follow() {
    const { state } = this.#media
    if (!this.#loaded || !this.#order) return
    const isLost = state.status === 'failed' && this.parts.sources.giveUpFilm(this.#order.article, this.#loaded)
    if (isLost) void this.#loadAgain()
    else this.update(state)
  }

  get #allMedia(): readonly MediaAdapter[] {
    return [this.parts.media, ...Object.values(this.parts.frames ?? {})]
  }

  /** For the next time, which may be without a network, once the browser has all of it anyway. */
  #keep(article: Article, target: PlaybackTarget) {
    const { sources } = this.parts
    const media = this.#media
    const off = media.subscribe(() => {
      if (this.#loaded !== target) return off()
      if (!media.state.isWhole) return
      off()
      sources.keep(article, target).catch((exception) => logHandle(exception, 'The sound of an article is not kept'))
    })
  }
}
