import type { Article } from '#/model/articles/Article'

/** Something to play: an article, or a part of one. */
export interface TrackItem {
  readonly articleId: string
  readonly startMs: number
  /** -1 is the end. */
  readonly endMs: number
}

export const TrackItem = {
  from: ({ id }: Pick<Article, 'id'>): TrackItem => ({ articleId: id, startMs: 0, endMs: -1 }),
  getId: ({ articleId, startMs, endMs }: TrackItem): string => `${articleId}_${startMs}_${endMs}`,
  isWhole: ({ startMs, endMs }: TrackItem): boolean => startMs === 0 && endMs < 0,
}

/** The library whose articles are played. */
export interface PlayedAlbum {
  readonly id: string
  readonly name: string | null
  readonly coverImage: string | null
}

/** In the order in which a tap goes through them. */
export const playModes = ['single', 'sequence', 'listLoop', 'shuffle'] as const
export type PlaylistPlayMode = (typeof playModes)[number]

/** What is played, and what follows it. */
export interface PlayQueue {
  /** Null: what was played last. */
  readonly album: PlayedAlbum | null
  readonly tracks: readonly TrackItem[]
  /** Of what is played; -1 in an empty queue. */
  readonly index: number
  readonly playMode: PlaylistPlayMode
}

/** The library that an article is opened from. */
export type OpenedAlbum = Partial<PlayedAlbum>

const historyLimit = 120

/** The ids of what was played, the latest first. */
export const addToHistory = (history: readonly string[], id: string): readonly string[] =>
  [id, ...history.filter((other) => other !== id)].slice(0, historyLimit)

type Random = () => number

function other({ tracks, index }: PlayQueue, random: Random): number {
  if (tracks.length < 2) return 0
  const place = Math.floor(random() * (tracks.length - 1))
  return place < index ? place : place + 1
}

const around = ({ tracks, index }: PlayQueue) => (index + 1) % tracks.length

export const PlayQueue = {
  empty: { album: null, tracks: [], index: -1, playMode: 'sequence' } satisfies PlayQueue as PlayQueue,

  /**
   * The queue of an article whose page is opened: its library, or else what was played last. One that is the current one there
   * already changes nothing.
   */
  open(queue: PlayQueue, article: Article, history: readonly string[], opened: OpenedAlbum = {}): PlayQueue {
    const id = opened.id?.trim() || (article.from === 'album' && article.fromId?.trim()) || undefined
    const isSameList = queue.album?.id === id
    if (isSameList && PlayQueue.getCurrent(queue)?.articleId === article.id) return queue
    const known = isSameList ? queue.album : null
    const album = id
      ? {
          id,
          name: opened.name?.trim() || (known?.name ?? null),
          coverImage: opened.coverImage?.trim() || (known?.coverImage ?? null),
        }
      : null
    const inAlbum = known ? queue.tracks.map((track) => track.articleId) : []
    return PlayQueue.fill({ ...queue, album }, id ? inAlbum : history, article.id)
  },

  /** The current article is always among them. */
  fill(queue: PlayQueue, articleIds: readonly string[], currentId: string): PlayQueue {
    const ids = [...new Set([...articleIds, currentId])]
    return { ...queue, tracks: ids.map((id) => TrackItem.from({ id })), index: ids.indexOf(currentId) }
  },

  getCurrent: ({ tracks, index }: PlayQueue): TrackItem | undefined => tracks[index],

  /** What follows when a track has ended; nothing after the last one in sequence. */
  getNextAfterEnd(queue: PlayQueue, random: Random): number | undefined {
    const { tracks, index, playMode } = queue
    if (tracks.length === 0) return undefined
    if (playMode === 'single') return index
    if (playMode === 'shuffle') return other(queue, random)
    if (playMode === 'listLoop') return around(queue)
    return index + 1 < tracks.length ? index + 1 : undefined
  },

  /** What is played when the learner taps "play" after the end. */
  getAgain(queue: PlayQueue, random: Random): number {
    if (queue.playMode === 'shuffle') return other(queue, random)
    return queue.playMode === 'listLoop' ? around(queue) : queue.index
  },

  /** The same article stays the current one; when it is removed itself, the next one takes its place. */
  remove(queue: PlayQueue, isRemoved: (track: TrackItem, place: number) => boolean): PlayQueue {
    const { album, index } = queue
    const tracks = queue.tracks.filter((track, place) => !isRemoved(track, place))
    const before = queue.tracks.slice(0, index).filter((track, place) => !isRemoved(track, place)).length
    return {
      ...queue,
      album: tracks.length > 0 ? album : null,
      tracks,
      index: Math.min(before, tracks.length - 1),
    }
  },
}
