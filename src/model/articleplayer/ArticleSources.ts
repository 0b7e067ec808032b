import { Clock } from '#/base/Clock'
import type { Services } from '#/base/Services'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { ArticleMedia, type ArticleMediaType } from '#/model/articles/ArticleMedia'
import { Device } from '#/platform/Device'
import { Files } from '#/platform/Files'

/** How an article is played. "audioFallback" is the mere sound of a film; the last two are the players of other sites. */
export type ArticlePlaybackMode = 'audio' | 'audioFallback' | 'video' | 'youtube' | 'bilibili'

/** Whether another site's player plays it, in a frame. */
export const isFramed = (mode: ArticlePlaybackMode | ArticleMediaType | undefined) =>
  mode === 'youtube' || mode === 'bilibili'
export const isVisual = (mode: ArticlePlaybackMode | undefined) => mode === 'video' || isFramed(mode)

/** Where it is shown: on its own page, or by the small player that is left of it elsewhere. */
export type ArticlePlaybackContext = 'standard' | 'detail' | 'miniPlayer'

export interface PlaybackTarget {
  readonly mode: ArticlePlaybackMode
  /** The same as long as it needn't be loaded anew. */
  readonly key: string
  /** The learner hears the article although its film could be seen, if only its site answered. */
  readonly isFilmMissing?: boolean
}

/** So long after a site was silent, its films are tried again. */
const lostMs = 600_000

/** Finds what is to be played of an article. */
export class ArticleSources {
  static make = ({ get }: Services) => {
    const sources = new ArticleSources(get(ArticleMedia), get(ArticleAssets), get(Files), get(Clock))
    get(Device).onNetwork(() => sources.#lost.clear())
    return sources
  }

  /** Articles whose films couldn't be had from their site, and since when. */
  readonly #lost = new Map<string, number>()

  constructor(
    private readonly media: Pick<
      ArticleMedia,
      'getMediaType' | 'getEffectiveMediaType' | 'getMediaUrl' | 'getPlayerAddress' | 'isOnlyWatched'
    >,
    private readonly assets: Pick<ArticleAssets, 'getAudioResource' | 'getCachedAudioResource' | 'getOriginal'>,
    private readonly files: Pick<Files, 'read'>,
    private readonly clock: Pick<Clock, 'ticks'>,
  ) {}

  async resolve(article: Article, context: ArticlePlaybackContext): Promise<PlaybackTarget> {
    const mode = await this.#chooseMode(article, context)
    const address = this.#findAddress(article, mode)
    if (!address) throw new Error(`No ${mode} source available for article: ${article.id}`)
    if (isVisual(mode)) return { mode, key: address } // another text doesn't make another film of it
    const isFilmMissing =
      mode === 'audioFallback' && isFramed(this.media.getMediaType(article)) && !this.media.isOnlyWatched(article)
    return { mode, key: `audio:${address}#${article.audioRevision ?? ''}`, isFilmMissing }
  }

  /** The site doesn't play the film: the article's own sound comes in its place, if it has one. */
  giveUpFilm({ id, audioUrl }: Article, { mode }: PlaybackTarget): boolean {
    if (!isFramed(mode) || !audioUrl?.trim()) return false
    this.#lost.set(id, this.clock.ticks())
    return true
  }

  /** The file on the phone, or else its address: it can be heard while it comes. */
  async open(article: Article, { mode }: PlaybackTarget): Promise<Blob | string> {
    const address = this.#findAddress(article, mode) ?? ''
    if (isFramed(mode)) return address
    if (mode === 'video') {
      const path = /^https?:/i.test(address) ? await this.assets.getOriginal(article, address) : address
      return path === undefined ? address : this.files.read(path)
    }
    const file = await this.assets.getCachedAudioResource(article)
    return file ? this.files.read(file.path) : address
  }

  /** For the next time: the browser has most of it already. */
  async keep(article: Article, { mode }: PlaybackTarget): Promise<void> {
    if (!isVisual(mode)) await this.assets.getAudioResource(article)
  }

  #isLost({ id }: Article): boolean {
    const since = this.#lost.get(id)
    return since !== undefined && this.clock.ticks() - since < lostMs
  }

  #findAddress(article: Article, mode: ArticlePlaybackMode): string | undefined {
    if (isFramed(mode)) return this.media.getPlayerAddress(article)
    return mode === 'video' ? this.media.getMediaUrl(article) : article.audioUrl?.trim()
  }

  async #chooseMode(article: Article, context: ArticlePlaybackContext): Promise<ArticlePlaybackMode> {
    const type = this.media.getMediaType(article)
    if (type === 'audio') return type
    if (this.#isLost(article) || this.media.isOnlyWatched(article)) return 'audioFallback'
    const sound = article.audioUrl?.trim()
    // Where the film itself is the only sound, it goes on without a gap. So do the films of other sites: their articles' own
    // sound is only a voice that reads what is said.
    const hasOwnSound = type === 'video' && sound && sound !== this.media.getMediaUrl(article)
    if (context === 'miniPlayer' && hasOwnSound) return 'audioFallback'
    const effective = await this.media.getEffectiveMediaType(article)
    return effective === 'audio' ? 'audioFallback' : effective
  }
}
