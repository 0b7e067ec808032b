import { type Off, Store } from '#/base/Store'
import { Article } from '#/model/articles/Article'
import type { AudioHandler } from '#/model/sound/SoundFloor'
import type { MediaItem } from '#/platform/MediaControls'

interface SteeredPlayer {
  readonly state: { readonly positionMs: number; readonly durationMs?: number }
  readonly article: Article | undefined
  readonly cover: string | null | undefined
  readonly isGoingOn: boolean
  readonly speed: number
  subscribe(listener: () => void): Off
  play(): Promise<boolean>
  pause(): void
  seek(positionMs: number): void
  stop(): void
  playNext(): void
  playPrevious(): void
  hold(isHeld: boolean): void
}

/** What a page has the keys do while it shows the article: to go from sentence to sentence, say. */
export interface PageControls {
  readonly skipToNext?: () => void
  readonly skipToPrevious?: () => void
  /** After the player went there. */
  readonly onSeek?: (positionMs: number) => void
}

interface State {
  readonly item?: MediaItem
  readonly positionMs?: number
  readonly durationMs?: number
}

const album = 'Article'

/** Connects the article player with the lock screen, the notices and the keys of headsets. */
export class ArticlePlayerHandler extends Store<State> implements AudioHandler {
  #isActive = false
  #page: PageControls = {}
  #sentence: Pick<MediaItem, 'title' | 'artist'> | undefined
  #artwork: string | undefined

  constructor(private readonly player: SteeredPlayer) {
    super({})
    player.subscribe(() => this.#show())
  }

  get isGoingOn() {
    return this.player.isGoingOn
  }

  /** Shows from now on what the player plays. */
  activate() {
    this.#isActive = true
    this.#show()
  }

  /** The keys are the page's until the answer is called. */
  lend(page: PageControls): Off {
    this.#page = page
    return () => {
      if (this.#page !== page) return
      this.#page = {}
      this.#artwork = undefined
      this.setCurrentMediaItem(undefined)
    }
  }

  /** The sentence that is heard, with its translation; without one, the article itself is shown. */
  setCurrentMediaItem(sentence: Pick<MediaItem, 'title' | 'artist'> | undefined) {
    this.#sentence = sentence
    this.#show()
  }

  /** The address of the article's cover. */
  setCurrentArticleArtwork(artwork: string | null | undefined) {
    this.#artwork = artwork ?? undefined
    this.#show()
  }

  readonly play = () => void this.player.play()
  readonly pause = () => this.player.pause()
  readonly hold = (isHeld: boolean) => this.player.hold(isHeld)

  readonly stop = () => {
    this.#isActive = false
    this.player.stop()
    this.update({ item: undefined })
  }

  readonly seek = (positionMs: number) => {
    this.player.seek(positionMs)
    this.#page.onSeek?.(positionMs)
  }

  readonly skipToNext = () => (this.#page.skipToNext ? this.#page.skipToNext() : this.player.playNext())
  readonly skipToPrevious = () => (this.#page.skipToPrevious ? this.#page.skipToPrevious() : this.player.playPrevious())

  #show() {
    const { article, cover, speed } = this.player
    if (!this.#isActive || !article) return this.update({ item: undefined })
    const { positionMs, durationMs } = this.player.state
    const title = Article.getFullTitle(article)
    const artwork = resolveArtwork(this.#artwork ?? cover)
    this.update({ item: { title, ...this.#sentence, album, artwork, speed }, positionMs, durationMs })
  }
}

/** Only what the phone can fetch; else it shows the app's own picture. */
export function resolveArtwork(text: string | null | undefined): string | undefined {
  const address = text?.trim() ?? ''
  return /^https?:\/\/[^/]/i.test(address) && URL.canParse(address) ? address : undefined
}
