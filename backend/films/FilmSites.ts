import { isJsonObject } from '#/base/json'
import { BilibiliParser } from '#/model/articles/BilibiliParser'
import { type FilmLink, findFilmLink } from '#/model/articles/FilmLink'
import type { Subtitle } from '../articles/subtitles'

export interface Film extends FilmLink {
  readonly title: string
  readonly pictureUrl: string | null
}

type Language = 'en' | 'zh'

type Site = FilmLink['from']

/** Fetches an address; the stand-ins answer without a network. */
type Ask = (address: string, init?: RequestInit) => Response | Promise<Response>

/** Where the sites answer. */
const realHosts = {
  youTube: 'https://www.youtube.com',
  bilibili: 'https://api.bilibili.com',
  short: 'https://b23.tv',
}
const standIns = {
  youTube: '/standins/youtube',
  bilibili: '/standins/bilibili',
  short: '/standins/b23',
}

const patienceMs = 10_000
/** The sound of an hour is as large as all else together. */
const soundPatienceMs = 300_000
/** Bilibili wants to know where its visitors come from. */
const visitor = { referer: 'https://www.bilibili.com', 'user-agent': 'Mozilla/5.0' }

/** What a site sends may be anything. */
// biome-ignore lint/suspicious/noExplicitAny: each step of the way into it may be missing
type Anything = any

/** Names such as "en-GB", "zh-Hans", or "ai-zh" for what a machine has heard. */
const isIn = (language: Language, name: unknown) => new RegExp(`^(ai-)?${language}\\b`, 'i').test(String(name))

const pictureTypes = ['image/jpeg', 'image/png', 'image/webp']

/** Asks YouTube and Bilibili for what an article needs of a film: its title, and what is said when. */
export class FilmSites {
  readonly #hosts: typeof realHosts
  constructor(
    private readonly ask: Ask,
    isReal: boolean,
  ) {
    this.#hosts = isReal ? realHosts : standIns
  }

  /** Nothing if there is no film that may be played elsewhere. Fails when the site doesn't answer. */
  async find(address: string): Promise<Film | undefined> {
    const link = findFilmLink(address)
    if (!link) return undefined
    if (link.from === 'youtube-url') return this.#findOnYouTube(link)
    return this.#findOnBilibili(link.fromId ? link : await this.#followShortLink(link))
  }

  /** What is said, and when. Nothing when nobody has written it down in this language. */
  async readSubtitles(from: Site, fromId: string, language: Language): Promise<readonly Subtitle[] | undefined> {
    const subtitles =
      from === 'youtube-url' ? await this.#readYouTube(fromId, language) : await this.#readBilibili(fromId, language)
    return subtitles?.length ? subtitles : undefined
  }

  /** The sound of a film, to be written down. YouTube gives none away. */
  async openSound(from: Site, fromId: string): Promise<Blob | undefined> {
    if (from === 'youtube-url') return undefined
    const { bvid, cid } = BilibiliParser.parseStoredFromId(fromId)
    const answer = await this.#read(`${this.#hosts.bilibili}/x/player/playurl?${query({ bvid, cid, fnval: 16 })}`)
    const address = answer?.data?.dash?.audio?.[0]?.baseUrl
    const signal = AbortSignal.timeout(soundPatienceMs)
    return address ? (await this.#fetch(address, { signal })).blob() : undefined
  }

  /** Where the film's site has its picture. Nothing if that isn't one that browsers only draw. */
  async openPicture(address: string): Promise<Blob | undefined> {
    const picture = await (await this.#fetch(address.replace(/^(http:)?\/\//, 'https://'))).blob()
    return pictureTypes.includes(picture.type) ? picture : undefined
  }

  async #findOnYouTube(link: FilmLink): Promise<Film | undefined> {
    const facts = await this.#read(`${this.#hosts.youTube}/oembed?${query({ url: link.url, format: 'json' })}`)
    return facts?.title ? { ...link, title: String(facts.title), pictureUrl: facts.thumbnail_url ?? null } : undefined
  }

  async #readYouTube(id: string, language: Language): Promise<readonly Subtitle[] | undefined> {
    const page = await (await this.#fetch(`${this.#hosts.youTube}/watch?${query({ v: id, hl: 'en' })}`)).text()
    // The page brings what its player needs to know.
    const [, json = 'null'] = /ytInitialPlayerResponse\s*=\s*(\{.+?\})\s*;\s*(?:var\s|<\/script>)/s.exec(page) ?? []
    const player: Anything = JSON.parse(json)
    const tracks: Anything[] = player?.captions?.playerCaptionsTracklistRenderer?.captionTracks ?? []
    const right = tracks.filter(({ languageCode }) => isIn(language, languageCode))
    const track = right.find(({ kind }) => kind !== 'asr') ?? right[0] // "asr" is what a machine has heard
    if (!track?.baseUrl) return undefined
    const address = new URL(track.baseUrl, 'https://www.youtube.com')
    address.searchParams.set('fmt', 'json3')
    const events: Anything[] =
      (await this.#read(`${this.#hosts.youTube}${address.pathname}${address.search}`))?.events ?? []
    const said = events.flatMap(({ tStartMs, dDurationMs = 0, segs = [] }): Subtitle | [] => {
      const text = tidy(segs.map(({ utf8 = '' }) => utf8).join(''))
      return text ? { start: tStartMs / 1000, end: (tStartMs + dDurationMs) / 1000, text } : []
    })
    // One line still stands while the next one is heard.
    return said.map((line, index) => ({ ...line, end: Math.min(line.end, said[index + 1]?.start ?? line.end) }))
  }

  async #findOnBilibili({ fromId, url }: FilmLink): Promise<Film | undefined> {
    const { bvid, page } = BilibiliParser.parseStoredFromId(fromId)
    const answer = await this.#read(`${this.#hosts.bilibili}/x/web-interface/view?${query({ bvid })}`)
    const pages: Anything[] = answer?.data?.pages ?? []
    const part = pages.find((other) => other.page === page)
    if (!part) return undefined
    const title = pages.length > 1 && part.part ? String(part.part) : String(answer.data.title)
    const id = BilibiliParser.toStoredFromId({ bvid, page, cid: String(part.cid) })
    return { from: 'bilibili-url', fromId: id, url, title, pictureUrl: answer.data.pic ?? null }
  }

  async #readBilibili(fromId: string, language: Language): Promise<readonly Subtitle[] | undefined> {
    const { bvid, cid } = BilibiliParser.parseStoredFromId(fromId)
    const answer = await this.#read(`${this.#hosts.bilibili}/x/player/v2?${query({ bvid, cid })}`)
    const tracks: Anything[] = answer?.data?.subtitle?.subtitles ?? []
    const address = tracks.find(({ lan }) => isIn(language, lan))?.subtitle_url
    const lines: Anything[] = address ? ((await this.#read(address.replace(/^\/\//, 'https://')))?.body ?? []) : []
    return lines.map(({ from, to, content }) => ({ start: from, end: to, text: tidy(content) }))
  }

  async #followShortLink(link: FilmLink): Promise<FilmLink> {
    const answer = await this.#fetch(this.#hosts.short + new URL(link.url).pathname, { redirect: 'manual' })
    const target = findFilmLink(answer.headers.get('location') ?? '')
    return target?.from === 'bilibili-url' ? target : link
  }

  /** Nothing where the site knows of nothing. */
  async #read(address: string): Promise<Anything> {
    const response = await this.#fetch(address)
    if (response.status >= 500) throw new Error(`${response.status} from ${address}`)
    const value = response.ok ? await response.json() : undefined
    return isJsonObject(value) ? value : undefined
  }

  async #fetch(address: string, init?: RequestInit): Promise<Response> {
    return this.ask(address, { headers: visitor, signal: AbortSignal.timeout(patienceMs), ...init })
  }
}

const tidy = (text: unknown) =>
  String(text ?? '')
    .replace(/\s+/g, ' ')
    .trim()

const query = (values: Readonly<Record<string, string | number | undefined>>) =>
  new URLSearchParams(
    Object.entries(values).flatMap(([name, value]) => (value === undefined ? [] : [[name, String(value)]])),
  )
