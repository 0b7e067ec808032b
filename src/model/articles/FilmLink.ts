import { BilibiliParser } from './BilibiliParser'

/** A film on another site, as its articles name it. */
export interface FilmLink {
  readonly from: 'youtube-url' | 'bilibili-url'
  /** Empty for a short link: only the site knows where it leads. */
  readonly fromId: string
  readonly url: string
}

const youTubeId = /^[\w-]{11}$/
const bilibiliId = /^BV[0-9A-Za-z]{10}$/
const youTubeHosts = /(^|\.)youtube(-nocookie)?\.com$/
const bilibiliHosts = /(^|\.)bilibili\.com$/

export const isYouTubeId = (id: string) => youTubeId.test(id)
export const isBilibiliId = (id: string) => bilibiliId.test(id)

function findYouTubeId({ host, pathname, searchParams }: URL): string | undefined {
  const [, first = '', second = ''] = pathname.split('/')
  if (host === 'youtu.be') return first
  if (!youTubeHosts.test(host)) return undefined
  return searchParams.get('v') ?? (['embed', 'shorts', 'live'].includes(first) ? second : undefined)
}

function findBilibiliId({ host, pathname, searchParams }: URL): string | undefined {
  if (!bilibiliHosts.test(host)) return undefined
  const bvid = searchParams.get('bvid') ?? pathname.split('/').find(isBilibiliId) ?? ''
  const page = Number(searchParams.get('p') ?? 1)
  return isBilibiliId(bvid) && page >= 1 && Number.isInteger(page)
    ? BilibiliParser.toStoredFromId({ bvid, page })
    : undefined
}

/** Up to the first sign that belongs to the text around it, such as a Chinese comma or the full stop of a sentence. */
const addressInText = /(https?:\/\/|(www\.|m\.)?(youtube\.com|youtu\.be|bilibili\.com|b23\.tv)\/)[!#-&(-;=?-~]*[\w/=-]/i

/** The film that a text leads to. Apps share an address with a title before it. */
export function findFilmLink(text: string): FilmLink | undefined {
  const address = addressInText.exec(text)?.[0]
  const bare = /^\s*(BV[0-9A-Za-z]{10})\s*$/.exec(text)?.[1]
  const full = bare ? `https://www.bilibili.com/video/${bare}` : address?.replace(/^(?!https?:)/i, 'https://')
  if (!full || !URL.canParse(full)) return undefined
  const url = new URL(full)
  const video = findYouTubeId(url)
  if (video !== undefined)
    return isYouTubeId(video)
      ? { from: 'youtube-url', fromId: video, url: `https://www.youtube.com/watch?v=${video}` }
      : undefined
  const isShort = url.host === 'b23.tv' && /^\/\w+$/.test(url.pathname)
  if (isShort) return { from: 'bilibili-url', fromId: '', url: `https://b23.tv${url.pathname}` }
  const fromId = findBilibiliId(url)
  return fromId === undefined ? undefined : { from: 'bilibili-url', fromId, url: full }
}
