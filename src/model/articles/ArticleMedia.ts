import { log, logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { YouTubeReachabilityService } from '#/data/network/YouTubeReachabilityService'
import { AppConfig } from '#/model/config/AppConfig'
import type { ServerConfig } from '#/model/config/ServerConfig'
import { Files } from '#/platform/Files'
import type { Article } from './Article'

export type ArticleMediaType = 'audio' | 'video' | 'youtube' | 'bilibili'

interface App {
  readonly config: { readonly serverConfig: Pick<ServerConfig, 'supportVideo'> }
  readonly files: Pick<Files, 'info'>
  readonly youTube: Pick<YouTubeReachabilityService, 'quickCheck'>
}

/** An id such as "BV1xx_p2_c345": a video, its page, and the id of that page's film. */
export function parseBilibiliId(id: string): { bvid: string; page: number; cid?: string } {
  const [video = '', cid] = splitLast(id, '_c')
  const [bvid = '', page = ''] = splitLast(video, '_p')
  return { bvid, page: /^\d+$/.test(page) ? Number(page) : 1, ...(cid && { cid }) }
}

function splitLast(text: string, mark: string): [string, string?] {
  const at = text.lastIndexOf(mark)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + mark.length)]
}

function getYouTubeVideoUrl({ from, fromId, videoUrl }: Article): string | undefined {
  if (from !== 'youtube-url') return undefined
  return videoUrl || (fromId ? `https://www.youtube.com/watch?v=${encodeURIComponent(fromId)}` : undefined)
}

function getBilibiliEmbedUrl({ from, fromId }: Article): string | undefined {
  if (from !== 'bilibili-url' || !fromId) return undefined
  const { bvid, page, cid } = parseBilibiliId(fromId)
  const query = `bvid=${encodeURIComponent(bvid)}&p=${page}&high_quality=1&danmaku=0&autoplay=0`
  return `https://player.bilibili.com/player.html?${query}${cid ? `&cid=${encodeURIComponent(cid)}` : ''}`
}

/** The first film that there is: on the network or on this phone. */
const getFilm = ({ videoUrl, fromExtra, fileTransfer }: Article): string | undefined =>
  [videoUrl, fromExtra?.mediaLocalPath, fileTransfer?.localFilePath].find((address) => address?.trim()) ?? undefined

/** As what an article is played, and from where. */
export class ArticleMedia {
  static make = ({ get }: Services) =>
    new ArticleMedia({ config: get(AppConfig), files: get(Files), youTube: get(YouTubeReachabilityService) })

  constructor(private readonly app: App) {}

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
