import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import { type Off, Store } from '#/base/Store'
import { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { isVisual } from '#/model/articleplayer/ArticleSources'
import { LearningPlayerSettingsProvider } from '#/model/articleplayer/LearningPlayerSettingsProvider'
import type { OpenedAlbum } from '#/model/articleplayer/PlayQueue'
import type { Article } from '#/model/articles/Article'
import { isSameVersion } from '#/model/articles/ArticleAssets'
import { type ArticleSentence, toMs } from '#/model/articles/ArticleSentence'
import { Device } from '#/platform/Device'
import { isUnderway } from '#/platform/MediaAdapter'
import { leadMs } from './HeardPlace'

interface Parts {
  readonly player: Pick<
    ArticlePlayer,
    | 'state'
    | 'subscribe'
    | 'track'
    | 'positionMs'
    | 'isGoingOn'
    | 'isLast'
    | 'isSegmented'
    | 'open'
    | 'play'
    | 'pause'
    | 'seek'
    | 'setSpeed'
    | 'switchPlaybackContext'
  >
  readonly settings: Pick<LearningPlayerSettingsProvider, 'speed' | 'state'>
  readonly device: Pick<Device, 'onState'>
  readonly clock: Pick<Clock, 'after'>
}

interface StartOptions {
  readonly positionMs?: number
  readonly isPlaying?: boolean
}

/** Between the end of an article and its next beginning. */
const repeatPauseMs = 300
/** What follows the end takes a phone its time: it comes in steps, so that nothing on the screen halts. */
const stepMs = 100
/** Browsers stop the film of an app that is left, and it can be heard again so soon after. */
const backgroundPauseMs = 100

/** Of a text that goes back to its beginning, until it is at rest. */
const settlingMs = 300
/** A recording of the screen begins and ends with so much silence. */
const silenceMs = 3000

/** The place from which a sentence or a word is heard whole. */
export const startOf = ({ start }: Pick<ArticleSentence, 'start'>) => Math.max(0, toMs(start) - leadMs)

/**
 * "recording": somebody records the screen, so the article is heard once, and its end stays in sight. "autoEcho": the learner
 * speaks after it.
 */
export type LessonMode = 'normal' | 'recording' | 'autoEcho'

interface State {
  readonly isFinished: boolean
  readonly mode: LessonMode
}

/**
 * What the page of an article has to do with the player that the whole app shares: it plays this article, also after
 * another one was heard meanwhile.
 */
export class ArticleLesson extends Store<State> {
  static open = ({ get }: Services, article: Article) =>
    new ArticleLesson(article, {
      player: get(ArticlePlayer),
      settings: get(LearningPlayerSettingsProvider),
      device: get(Device),
      clock: get(Clock),
    })

  #isOpen = false
  #isSeen = false
  #isInterrupted = false
  #callOffStart: Off = () => {}
  #callOffEnd: Off = () => {}
  #onRecorded = (_isHeard: boolean) => {}
  /** Where the player had it last, to go on there after another article. */
  #left: Pick<ArticlePlayer['state'], 'positionMs' | 'durationMs'> = { positionMs: 0 }
  /** The library that its page was opened from: its other articles follow, however often this one begins anew. */
  #album?: OpenedAlbum

  constructor(
    private article: Article,
    private readonly parts: Parts,
  ) {
    super({ isFinished: false, mode: 'normal' })
  }

  /** Whether the player has this article. */
  get isCurrent(): boolean {
    return this.parts.player.track?.articleId === this.article.id
  }

  get isGoingOn(): boolean {
    return this.isCurrent && this.parts.player.isGoingOn
  }

  /** The place at this very moment. */
  get positionMs(): number {
    return this.isCurrent ? this.parts.player.positionMs : this.#left.positionMs
  }

  /** The place that the player has told, for views, which draw whenever it tells. */
  get toldMs(): number {
    return (this.isCurrent ? this.parts.player.state : this.#left).positionMs
  }

  /** Some recordings don't tell how long they are: then they are as long as what is said in them. */
  get durationMs(): number | undefined {
    if (!this.isCurrent) return this.#left.durationMs
    const { durationMs, positionMs, status } = this.parts.player.state
    const { audioDuration } = this.article
    if (durationMs !== undefined || !audioDuration || !(isUnderway(status) || status === 'paused')) return durationMs
    return Math.max(audioDuration * 1000, positionMs)
  }

  get hasFilm(): boolean {
    return this.isCurrent && isVisual(this.parts.player.state.mode)
  }

  /** Ends, with the answer, when the page closes: the article itself goes on. */
  enter({ album, ...options }: StartOptions & { readonly album?: OpenedAlbum }): Off {
    const { player, settings, device } = this.parts
    this.#isOpen = true
    this.#album = album
    player.setSpeed(settings.speed)
    void this.#begin(options)
    const offs = [player.subscribe(() => this.#follow()), device.onState((state) => state === 'hidden' && this.#hide())]
    return () => {
      this.#isOpen = false
      this.#callOffStart()
      this.#callOffEnd()
      for (const off of offs) off()
      if (this.isCurrent) void player.switchPlaybackContext('miniPlayer')
    }
  }

  /** Whether its page is seen: there it is shown whole, also when the small player has come to it by itself. */
  setSeen(isSeen: boolean) {
    this.#isSeen = isSeen
    this.#show()
    if (isSeen && this.#isInterrupted) this.parts.clock.after(stepMs, () => this.#goOn())
  }

  /**
   * Silent while the learner does something else over its page. It goes on when the page is seen again, unless something else
   * was played meanwhile.
   */
  interrupt() {
    const wasGoingOn = this.isGoingOn
    this.pause()
    this.#isInterrupted ||= wasGoingOn
  }

  #goOn() {
    if (!this.#isOpen || !this.#isSeen || !this.#isInterrupted) return // one thing may lead to the next
    this.#isInterrupted = false
    if (this.isCurrent && this.parts.player.isLast) void this.play()
  }

  #show() {
    const { player } = this.parts
    if (this.#isSeen && this.isCurrent && player.state.context !== 'detail') void player.switchPlaybackContext('detail')
  }

  /** The server has another version of it. What is heard comes anew only when it is another sound, and goes on where it was. */
  renew(article: Article) {
    const isOther = !isSameVersion(article, this.article)
    this.article = article
    if (isOther && this.isCurrent) void this.#begin({ isPlaying: this.isGoingOn })
  }

  /** False when it can't be heard. */
  play(): Promise<boolean> {
    const { player, settings } = this.parts
    player.setSpeed(settings.speed)
    if (!this.isCurrent) return this.#begin({ positionMs: this.#left.positionMs, isPlaying: true })
    return player.state.status === 'completed' ? this.#begin({ isPlaying: true }) : player.play()
  }

  #begin(options: StartOptions = {}): Promise<boolean> {
    return this.parts.player.open(this.article, { album: this.#album, ...options })
  }

  pause() {
    this.#callOffStart()
    if (this.isCurrent) this.parts.player.pause()
  }

  seek(positionMs: number) {
    if (this.isCurrent) return this.parts.player.seek(positionMs)
    this.#left = { ...this.#left, positionMs } // it may be played before it is open
    void this.#begin({ positionMs, isPlaying: false })
  }

  /** The whole article from its beginning, for whoever records the screen. Tells at the end whether it could be heard. */
  record(onEnd: (isHeard: boolean) => void) {
    const { clock } = this.parts
    this.#callOffEnd()
    this.pause()
    this.seek(0)
    this.#onRecorded = onEnd
    this.#callOffStart = clock.after(settlingMs, () => {
      this.update({ mode: 'recording' })
      this.#callOffStart = clock.after(silenceMs, () => void this.#playRecord())
    })
  }

  async #playRecord() {
    if (this.isGoingOn || (await this.play())) return
    if (this.#isOpen && this.state.mode === 'recording') this.#endRecord(false)
  }

  #endRecord(isHeard: boolean) {
    this.update({ mode: 'normal' })
    this.#onRecorded(isHeard)
  }

  /** The learner begins to speak after it. Ends with the answer. */
  beginEcho(): Off {
    this.pause()
    this.#callOffEnd()
    this.update({ mode: 'autoEcho' })
    return () => this.update({ mode: 'normal' })
  }

  #follow() {
    if (!this.isCurrent) return
    if (this.isGoingOn) this.#isInterrupted = false // by the learner's headset, say
    this.#show()
    const { status, positionMs } = this.parts.player.state
    this.#left = { positionMs: status === 'completed' ? 0 : positionMs, durationMs: this.durationMs }
    if (this.parts.player.isSegmented) return
    if (isUnderway(status)) this.update({ isFinished: false })
    if (status === 'completed' && !this.state.isFinished) this.#atEnd(() => this.#finish())
  }

  /** The next step, unless the learner was quicker. */
  #atEnd(run: () => void) {
    const { player, clock } = this.parts
    clock.after(stepMs, () => this.#isOpen && this.isCurrent && player.state.status === 'completed' && run())
  }

  #finish() {
    const { player, settings, clock } = this.parts
    if (this.state.isFinished) return
    this.update({ isFinished: true })
    if (this.state.mode === 'recording') {
      this.#callOffEnd = clock.after(silenceMs - stepMs, () => this.#endRecord(true))
      return
    }
    this.#atEnd(() => player.seek(0))
    if (settings.state.isRepeatPlay)
      this.#callOffStart = clock.after(repeatPauseMs - stepMs, () => this.isCurrent && void this.play())
  }

  /** The sound of a film goes on behind a dark screen. */
  #hide() {
    if (!this.hasFilm || !this.isGoingOn || this.parts.player.isSegmented) return
    this.parts.clock.after(backgroundPauseMs, () => {
      if (this.#isOpen && this.hasFilm && !this.isGoingOn) void this.parts.player.play()
    })
  }
}
