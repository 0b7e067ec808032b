import { log, logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { settings } from '#/base/settings'
import { type FilmHosts, filmHosts } from '#/data/network/filmHosts'
import { YouTubeReachabilityService } from '#/data/network/YouTubeReachabilityService'
import { AppConfig } from '#/model/config/AppConfig'
import type { ServerConfig } from '#/model/config/ServerConfig'
import { Device } from '#/platform/Device'
import { Files } from '#/platform/Files'
import type { Article } from './Article'
import { BilibiliParser } from './BilibiliParser'
import { findFilmLink, isBilibiliId, isYouTubeId } from './FilmLink'

export type ArticleMediaType = 'audio' | 'video' | 'youtube' | 'bilibili'

interface App {
  readonly config: { readonly serverConfig: Pick<ServerConfig, 'supportVideo' | 'youtubeUrlEnable'> }
  readonly files: Pick<Files, 'info'>
  readonly youTube: Pick<YouTubeReachabilityService, 'quickCheck' | 'isPermanentlyDegraded' | 'getCachedResult'>
  readonly hosts: FilmHosts
}

function getYouTubeVideoUrl({ from, fromId, videoUrl }: Article): string | undefined {
  if (from !== 'youtube-url') return undefined
  return videoUrl || (fromId ? `https://www.youtube.com/watch?v=${encodeURIComponent(fromId)}` : undefined)
}

const bilibiliPlayer = 'https://player.bilibili.com'

function getBilibiliEmbedUrl({ from, fromId }: Article): string | undefined {
  if (from !== 'bilibili-url' || !fromId) return undefined
  const { bvid, page, cid } = BilibiliParser.parseStoredFromId(fromId)
  const query = `bvid=${encodeURIComponent(bvid)}&p=${page}&high_quality=1&danmaku=0&autoplay=0`
  return `${bilibiliPlayer}/player.html?${query}${cid ? `&cid=${encodeURIComponent(cid)}` : ''}`
}

/** The first film that there is: on the network or on this phone. */
const getFilm = ({ videoUrl, fromExtra, fileTransfer }: Article): string | undefined =>
  [videoUrl, fromExtra?.mediaLocalPath, fileTransfer?.localFilePath].find((address) => address?.trim()) ?? undefined

/** As what an article is played, and from where. */
export class ArticleMedia {
  static make = ({ get }: Services) =>
    new ArticleMedia({
      config: get(AppConfig),
      files: get(Files),
      youTube: get(YouTubeReachabilityService),
      hosts: filmHosts(settings, get(Device).address),
    })

  constructor(private readonly app: App) {}

  /** Whether learners are told of importing from there: not where the site can't be reached. */
  get isYouTubeOffered(): boolean {
    const { config, youTube } = this.app
    const isReachable = !youTube.isPermanentlyDegraded() && youTube.getCachedResult()?.isReachable !== false
    return config.serverConfig.youtubeUrlEnable && isReachable
  }

  getMediaType(article: Article): ArticleMediaType {
    if (getYouTubeVideoUrl(article)) return 'youtube'
    if (getBilibiliEmbedUrl(article)) return 'bilibili'
    return this.#isFilm(article) ? 'video' : 'audio'
  }

  getMediaUrl(article: Article): string | undefined {
    const addresses = {
      audio: article.audioUrl,
      video: getFilm(article),
      youtube: getYouTubeVideoUrl(article),
      bilibili: getBilibiliEmbedUrl(article),
    }
    return addresses[this.getMediaType(article)]?.trim() || undefined
  }

  /**
   * The page with the player of another site, to be shown in a frame. The ids come from the server, and only what is one goes
   * into the address.
   */
  getPlayerAddress(article: Article): string | undefined {
    const { hosts } = this.app
    const type = this.getMediaType(article)
    const url = this.getMediaUrl(article) ?? ''
    if (type === 'youtube') {
      const id = article.fromId?.trim() || findFilmLink(url)?.fromId || ''
      return isYouTubeId(id) ? `${hosts.youTube}/embed/${id}` : undefined
    }
    const { bvid, cid = '' } = BilibiliParser.parseStoredFromId(article.fromId ?? '')
    const isFilm = type === 'bilibili' && isBilibiliId(bvid) && /^\d*$/.test(cid)
    return isFilm ? url.replace(bilibiliPlayer, hosts.bilibili) : undefined
  }

  /** Whether the learner can only watch the film with its site's own controls, beside the article. */
  isOnlyWatched(article: Article): boolean {
    return this.getMediaType(article) === 'bilibili' && !this.app.hosts.canSteerBilibili
  }

  /** What can be played here and now: sound, where a film is out of reach. */
  async getEffectiveMediaType(article: Article): Promise<ArticleMediaType> {
    const type = this.getMediaType(article)
    const isPlayable =
      type === 'youtube' ? await this.#isReachable(article) : type === 'video' ? await this.#isThere(article) : true
    log(`[YT-Reach] ${article.id} 原始类型: ${type}, 可播放: ${isPlayable}`)
    return isPlayable ? type : 'audio'
  }

  #isFilm(article: Article): boolean {
    if (article.videoUrl) return true
    const ending = /\.([^./]+)$/.exec(getFilm(article) ?? '')?.[1]?.toLowerCase()
    return ending !== undefined && this.app.config.serverConfig.supportVideo.split(',').includes(ending)
  }

  async #isReachable({ id }: Article): Promise<boolean> {
    const { isReachable, latencyMs, errorMessage = '' } = await this.app.youTube.quickCheck()
    log(`[YT-Reach] 文章ID: ${id}, 检测结果: ${isReachable ? '✅可达' : '❌不可达'}, ${latencyMs}ms ${errorMessage}`)
    return isReachable
  }

  async #isThere(article: Article): Promise<boolean> {
    const address = getFilm(article) ?? ''
    if (/^https?:/i.test(address)) return true
    return this.app.files.info(address).then(Boolean, (exception) => {
      logHandle(exception, '[YT-Reach] ❌ 检测异常')
      return false
    })
  }
}
