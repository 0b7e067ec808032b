import { isJsonObject, parseJson } from '#/base/json'

export type FrameCommand = 'play' | 'pause' | 'seek' | 'speed'

/** What a player in a frame tells of its film; of each message only some of it. */
export interface FrameNews {
  /** It hears what it is told from now on. */
  readonly isReady?: boolean
  readonly status?: 'playing' | 'paused' | 'buffering' | 'completed' | 'failed'
  readonly positionMs?: number
  readonly durationMs?: number
  /** The browser doesn't let it begin by itself. */
  readonly isRefused?: boolean
}

/** How to speak with the player of a site: by messages, since none of its scripts runs in the app's own page. */
export interface FramePlayer {
  /** How a screen reader calls it. */
  readonly name: string
  /** Under which the log has what goes on between the app and the site. */
  readonly tag: string
  /** What goes into the address of its page. */
  readonly options: Readonly<Record<string, string>>
  /** Said again and again until it answers: nothing tells when it can hear. */
  readonly greeting?: string
  /** Said once it has answered. */
  readonly wishes: readonly string[]
  /** The speeds that it knows; any if there is none. */
  readonly speeds?: readonly number[]
  /** @param value milliseconds, or the speed. */
  say(command: FrameCommand, value: number): string
  read(message: unknown): FrameNews
}

const readObject = (message: unknown) => {
  const value = typeof message === 'string' ? parseJson(message) : undefined
  return isJsonObject(value) ? value : {}
}

const amount = (value: unknown, factor = 1) =>
  typeof value === 'number' && value >= 0 ? Math.trunc(value * factor) : undefined

const toYouTube = (message: object) => JSON.stringify({ ...message, id: 1, channel: 'widget' })
const toYouTubeCommand = (func: string, ...args: readonly unknown[]) => toYouTube({ event: 'command', func, args })

/** By their numbers. A film that hasn't begun has none of ours. */
const youTubeStates: Readonly<Record<number, FrameNews['status']>> = {
  0: 'completed',
  1: 'playing',
  2: 'paused',
  3: 'buffering',
}

export const youTubePlayer: FramePlayer = {
  name: 'YouTube',
  tag: 'YT-GlobalPlayer',
  options: { enablejsapi: '1', playsinline: '1', cc_load_policy: '1', cc_lang_pref: 'en', rel: '0' },
  greeting: toYouTube({ event: 'listening' }),
  wishes: [toYouTubeCommand('addEventListener', 'onError')],
  speeds: [0.25, 0.5, 1, 1.25, 1.5, 2],

  say(command, value) {
    if (command === 'seek') return toYouTubeCommand('seekTo', value / 1000, true)
    if (command === 'speed') return toYouTubeCommand('setPlaybackRate', value)
    return toYouTubeCommand(command === 'play' ? 'playVideo' : 'pauseVideo')
  },

  read(message) {
    const { event, info } = readObject(message)
    if (event === 'onError') return { status: 'failed' }
    if (event === 'onReady') return { isReady: true }
    if (!isJsonObject(info)) return {}
    return {
      status: youTubeStates[Number(info.playerState ?? -1)],
      positionMs: amount(info.currentTime, 1000),
      durationMs: amount(info.duration, 1000) || undefined,
    }
  },
}

/** The functions that the page of the player has, by command. */
const bilibiliFunctions = {
  play: 'bilibiliPlay',
  pause: 'bilibiliPause',
  seek: 'bilibiliSeek',
  speed: 'bilibiliSetSpeed',
} as const

const bilibiliStates: Readonly<Record<string, FrameNews['status']>> = {
  playing: 'playing',
  paused: 'paused',
  ended: 'completed',
  buffering: 'buffering',
}

/** Bilibili's own player speaks with nobody: a page that holds it has to have the bridge of `backend/films/frames/bilibili.js`. */
export const bilibiliPlayer: FramePlayer = {
  name: 'Bilibili',
  tag: 'BiliArticlePlay',
  options: {},
  wishes: [],

  say: (command, value) => JSON.stringify({ call: bilibiliFunctions[command], value }),

  read(message) {
    const { event, value } = readObject(message)
    if (event === 'media_ready') return { isReady: true }
    if (event === 'position') return { positionMs: amount(value) }
    if (event === 'duration') return { durationMs: amount(value) }
    if (event === 'state') return { status: bilibiliStates[String(value)] }
    if (event === 'play_error') return { isRefused: true, status: 'paused' }
    return event === 'video_error' ? { status: 'failed' } : {}
  },
}
