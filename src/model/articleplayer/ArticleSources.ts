import type { Services } from '#/base/Services'
import type { Article } from '#/model/articles/Article'
import { ArticleAssets } from '#/model/articles/ArticleAssets'
import { ArticleMedia } from '#/model/articles/ArticleMedia'
import { Files } from '#/platform/Files'

/** How an article is played. "audioFallback" is the mere sound of a film. */
export type ArticlePlaybackMode = 'audio' | 'audioFallback' | 'video'

/** Where it is shown: on its own page, or by the small player that is left of it elsewhere. */
export type ArticlePlaybackContext = 'standard' | 'detail' | 'miniPlayer'

export interface PlaybackTarget {
  readonly mode: ArticlePlaybackMode
  /** The same as long as it needn't be loaded anew. */
  readonly key: string
}

/** Finds what is to be played of an article. */
export class ArticleSources {
  static make = ({ get }: Services) => new ArticleSources(get(ArticleMedia), get(ArticleAssets), get(Files))

  constructor(
    private readonly media: Pick<ArticleMedia, 'getMediaType' | 'getEffectiveMediaType' | 'getMediaUrl'>,
    private readonly assets: Pick<ArticleAssets, 'getAudioResource' | 'getCachedAudioResource'>,
    private readonly files: Pick<Files, 'read'>,
  ) {}

  async resolve(article: Article, context: ArticlePlaybackContext): Promise<PlaybackTarget> {
    const mode = await this.#chooseMode(article, context)
    const address = mode === 'video' ? this.media.getMediaUrl(article) : article.audioUrl?.trim()
    if (!address) throw new Error(`No ${mode} source available for article: ${article.id}`)
    return { mode, key: `${mode === 'video' ? mode : 'audio'}:${address}#${article.audioRevision ?? ''}` }
  }

  /** The file on the phone, or else its address: it can be heard while it comes. */
  async open(article: Article, { mode }: PlaybackTarget): Promise<Blob | string> {
    const address = (mode === 'video' ? this.media.getMediaUrl(article) : article.audioUrl) ?? ''
    if (mode === 'video') return /^https?:/i.test(address) ? address : this.files.read(address)
    const file = await this.assets.getCachedAudioResource(article)
    return file ? this.files.read(file.path) : address
  }

  /** For the next time: the browser has most of it already. */
  async keep(article: Article, { mode }: PlaybackTarget): Promise<void> {
    if (mode !== 'video') await this.assets.getAudioResource(article)
  }

  async #chooseMode(article: Article, context: ArticlePlaybackContext): Promise<ArticlePlaybackMode> {
    const type = this.media.getMediaType(article)
    if (type === 'audio') return type
    const isHeardOnly = type !== 'video' // the players of other sites aren't there yet
    const sound = article.audioUrl?.trim()
    // Where the film itself is the only sound, it goes on without a gap.
    const hasOwnSound = sound && sound !== this.media.getMediaUrl(article)
    if (isHeardOnly || (context === 'miniPlayer' && hasOwnSound)) return 'audioFallback'
    return (await this.media.getEffectiveMediaType(article)) === 'video' ? 'video' : 'audioFallback'
  }
}
