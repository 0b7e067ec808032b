import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { success } from '#/base/Outcome'
import { duringNext } from '#/base/timing/testing'
import { type Article, articleSchema } from '#/model/articles/Article'
import type { ArticleQuery } from '#/model/articles/ArticleRepository'
import { ArticleStore } from '#/model/articles/ArticleStore'
import { SoundFloor } from '#/model/sound/SoundFloor'
import type { AppState } from '#/platform/Device'
import { FakeFiles } from '#/platform/Files'
import { FakeMedia } from '#/platform/MediaAdapter'
import { FakeMediaControls } from '#/platform/MediaControls'
import { FakePreferences } from '#/platform/Preferences'
import { SoundError } from '#/platform/SoundPlayer'
import { ArticleDeck } from './ArticleDeck'
import { ArticlePlayer } from './ArticlePlayer'
import { type ArticlePlaybackContext, ArticleSources } from './ArticleSources'
import { PlayerMemory, playedArticlesPath } from './PlayerMemory'
import type { PlaylistPlayMode } from './PlayQueue'

const makeArticle = (id: string, facts: Partial<Article> = {}): Article =>
  parse(articleSchema, { id, status: 'DONE', addTime: '1', updateTime: '1', title: id, audioUrl: id, ...facts })

const [ant, bee, cat] = ['ant', 'bee', 'cat'].map((id) => makeArticle(id)) as [Article, Article, Article]

/** One phone with its articles. The sound of each has its id as address, films have their own. */
function start(preferences = new FakePreferences(), files = new FakeFiles(), owner = '') {
  const clock = new FakeClock()
  const media = new FakeMedia()
  const controls = new FakeMediaControls()
  const floor = new SoundFloor(controls)
  const table = { getAllData: async () => [], insertList: async () => {}, replaceAll: async () => {} }
  const store = new ArticleStore({ ...table, updateList: async () => {}, removeData: async () => {} })
  const memory = new PlayerMemory(preferences, files, store, { state: { owner } }, clock)
  const reports: string[] = []
  const library = [ant, bee, cat]
  const repository = {
    async getArticles({ sortBy, sortOrder }: ArticleQuery) {
      const articles = sortBy === 'title' && sortOrder === 'desc' ? library.toReversed() : [...library]
      store.merge(articles)
      return success({ articles, isHaveNext: false, totalCount: 3, lastId: undefined })
    },
    reportArticlePlayComplete: async (id: string) => success({ playCount: reports.push(id) }),
  }
  const getMediaType = ({ from, videoUrl }: Article) =>
    from === 'youtube-url' ? ('youtube' as const) : videoUrl ? ('video' as const) : ('audio' as const)
  const mediaOf = {
    getMediaType,
    getEffectiveMediaType: async (article: Article) => getMediaType(article),
    getMediaUrl: ({ videoUrl }: Article) => videoUrl ?? undefined,
    getPlayerAddress: ({ videoUrl }: Article) => videoUrl ?? undefined,
    isOnlyWatched: () => false,
  }
  const nowhere = async () => undefined
  const assets = { getCachedAudioResource: nowhere, getAudioResource: nowhere, getOriginal: nowhere }
  const sessions: string[] = []
  const study = {
    currentSessionId: undefined as string | undefined,
    startSession(_: string, id: string) {
      sessions.push(`starts ${id}`)
      this.currentSessionId = id
      return id
    },
    endSession() {
      sessions.push(`ends ${this.currentSessionId}`)
      this.currentSessionId = undefined
    },
  }
  const device = { state: 'resumed' as AppState }
  const sources = new ArticleSources(mediaOf, assets, files, clock)
  const frame = new FakeMedia()
  const deck = new ArticleDeck({ media, frames: { youtube: frame }, sources, clock })
  const parts = { deck, floor, store, repository, memory, preferences, study, device, clock }
  const player = new ArticlePlayer({ ...parts, random: () => 0.99 })
  const open = async (article: Article, options: Parameters<ArticlePlayer['open']>[1] = {}) => {
    const isOpen = player.open(article, options)
    await clock.advance(0)
    await media.settle(article.videoUrl ?? article.id)
    return isOpen
  }
  const shown = () => [player.article?.id, player.state.status, player.state.positionMs]
  const fakes = { clock, media, frame, floor, controls, store, memory, library, repository, reports, study, device }
  return { ...fakes, sessions, player, open, shown }
}

test('a load that is overtaken leaves no trace, however it ends', async () => {
  const { clock, media, player, shown } = start()
  const first = player.open(ant)
  await clock.advance(0)
  const second = player.open(bee)
  await clock.advance(0)
  await media.settle('bee')
  await media.settle('ant', { error: new SoundError('unreadable') })
  expect(await Promise.all([first, second])).toEqual([true, true])
  expect(shown()).toEqual(['bee', 'playing', 0])
})

test('a film goes on as mere sound away from its page, and comes back to it, where it stood', async () => {
  const film = makeArticle('ant', { videoUrl: 'https://film' })
  const { clock, media, player, open, shown } = start()
  await open(film)
  media.tell({ positionMs: 20_000 })
  const move = async (context: ArticlePlaybackContext, source: string) => {
    const isThere = player.switchPlaybackContext(context)
    await clock.advance(0)
    expect([player.state.status, player.state.positionMs]).toEqual(['loading', 20_000])
    await media.settle(source)
    await isThere
  }
  expect(player.state.mode).toBe('video')
  await move('miniPlayer', 'ant')
  expect([...shown(), player.state.mode]).toEqual(['ant', 'playing', 20_000, 'audioFallback'])
  player.pause()
  await move('detail', 'https://film')
  expect([...shown(), player.state.mode]).toEqual(['ant', 'paused', 20_000, 'video'])
})

test("a film of another site goes on unseen, gives way to the article's own sound when the site fails, and rests in a pocket", async () => {
  const film = makeArticle('ant', { from: 'youtube-url', videoUrl: 'https://film' })
  const { clock, media, frame, device, player, shown } = start()
  const isOpen = player.open(film)
  await clock.advance(0)
  await frame.settle('https://film')
  await isOpen
  frame.tell({ positionMs: 20_000 })
  await player.switchPlaybackContext('miniPlayer')
  expect([...shown(), player.state.mode]).toEqual(['ant', 'playing', 20_000, 'youtube'])

  device.state = 'paused'
  player.pause()
  await player.play()
  expect(player.state.status).toBe('paused')
  device.state = 'resumed'
  await player.play()

  frame.tell({ status: 'failed' })
  await clock.advance(0)
  await media.settle('ant')
  expect([...shown(), player.state.mode, player.state.isFilmMissing]).toEqual([
    'ant',
    'playing',
    20_000,
    'audioFallback',
    true,
  ])

  player.pause()
  await clock.advance(600_000) // the site may answer again
  void player.play()
  await clock.advance(0)
  await frame.settle('https://film')
  expect([...shown(), player.state.mode]).toEqual(['ant', 'playing', 20_000, 'youtube'])
})

test('a sound needs no loading to be shown elsewhere, but one that was made anew does', async () => {
  const { media, player, open, shown } = start()
  await open(ant)
  media.calls.length = 0
  await player.switchPlaybackContext('miniPlayer')
  expect(await player.open({ ...ant, title: 'Ants', updateTime: '2' })).toBe(true)
  expect(media.calls.filter((call) => call !== 'play')).toEqual([])
  media.tell({ positionMs: 7000 })
  await open({ ...ant, audioRevision: 'new', updateTime: '3' })
  expect(media.calls).toContain('load ant at 7000')
  expect(shown()).toEqual(['ant', 'playing', 7000])
})

test('an article that was heard to its end begins again when it is opened, unless it is only to be seen', async () => {
  const { media, player, open, shown } = start()
  await open(ant)
  media.tell({ status: 'paused', positionMs: 59_500 })
  await player.switchPlaybackContext('miniPlayer')
  await player.open(ant, { isPlaying: false })
  expect(shown()).toEqual(['ant', 'paused', 0])
  await player.open(ant)
  expect(shown()).toEqual(['ant', 'playing', 0])
})

test('a long article goes on where it was left for another one, also after the next start; a short one begins anew', async () => {
  const [preferences, files] = [new FakePreferences(), new FakeFiles()]
  const { clock, media, open, shown } = start(preferences, files)
  const leaveAt = (positionMs: number, durationMs: number) => media.tell({ positionMs, durationMs })
  await open(ant)
  leaveAt(400_000, 900_000)
  await open(bee)
  expect(shown()).toEqual(['bee', 'playing', 0])
  leaveAt(20_000, 60_000)
  await open(ant)
  expect(shown()).toEqual(['ant', 'playing', 400_000])
  leaveAt(500_000, 900_000)
  await open(bee)
  expect(shown()).toEqual(['bee', 'playing', 0])
  await clock.advance(300)

  const after = start(preferences, files)
  await after.player.restore()
  await after.open(ant)
  expect(after.shown()).toEqual(['ant', 'playing', 500_000])
  after.media.tell({ status: 'completed', positionMs: 900_000, durationMs: 900_000 })
  await after.open(bee)
  await after.open(ant)
  expect(after.shown()).toEqual(['ant', 'playing', 0])
})

test('what the learner does while it loads holds once it is there', async () => {
  const { clock, media, player, shown } = start()
  const isOpen = player.open(ant)
  await clock.advance(0)
  player.pause()
  expect(player.isGoingOn).toBe(false)
  player.seek(9000)
  await media.settle('ant')
  expect([await isOpen, ...shown()]).toEqual([true, 'ant', 'paused', 9000])
})

const album = { id: 'album' }

test.each<[PlaylistPlayMode, string, string | undefined]>([
  ['sequence', 'bee', 'cat'],
  ['sequence', 'cat', undefined],
  ['listLoop', 'cat', 'ant'],
  ['shuffle', 'ant', 'cat'],
  ['single', 'bee', 'bee'],
])('in the mode "%s", %s is followed by %s', async (mode, id, next) => {
  const { clock, media, player, open, shown } = start()
  await open(makeArticle(id), { album })
  while (player.state.queue.playMode !== mode) player.togglePlayMode()
  await player.switchPlaybackContext('miniPlayer')
  media.tell({ status: 'completed', positionMs: 60_000 })
  await clock.advance(0)
  if (next && next !== id) await media.settle(next)
  expect(shown()).toEqual(next ? [next, 'playing', 0] : [id, 'completed', 60_000])
})

test('an article that is chosen again after its end is the one that is heard', async () => {
  const { clock, media, player, open, shown } = start()
  await open(cat, { album })
  while (player.state.queue.playMode !== 'listLoop') player.togglePlayMode()
  media.tell({ status: 'completed', positionMs: 60_000 })
  void player.switchToTrack(2)
  await clock.advance(0)
  expect(shown()).toEqual(['cat', 'playing', 0])
})

test('the articles of a library follow as the learner sees them there, also when that has changed since', async () => {
  const preferences = new FakePreferences()
  const { player, open } = start(preferences)
  const queue = () => player.state.queue.tracks.map(({ articleId }) => articleId)
  await open(bee, { album })
  expect(queue()).toEqual(['ant', 'bee', 'cat'])
  preferences.set('article_sort_type_album', 'ArticleSortType.nameZToA')
  await open(ant, { album })
  expect([queue(), player.article?.id]).toEqual([['cat', 'bee', 'ant'], 'ant'])
})

test('an article that leaves its library while the others are on their way does not come with them', async () => {
  const { player, open, library, repository } = start()
  duringNext(repository, 'getArticles', () => {
    library.pop()
    player.removeArticlesByIds(['cat'])
  })
  await open(bee, { album })
  expect(player.state.queue.tracks.map(({ articleId }) => articleId)).toEqual(['ant', 'bee'])
})

test('on its own page, and while it is played piece by piece, nothing follows an article', async () => {
  const { clock, media, player, open, shown, reports } = start()
  await open(bee, { album })
  media.tell({ status: 'completed' })
  await clock.advance(300)
  expect([...shown(), reports]).toEqual(['bee', 'completed', 0, ['bee']])

  await player.switchPlaybackContext('miniPlayer')
  await player.play()
  const release = player.retainSegmentedPlaybackControl()
  media.tell({ status: 'completed' })
  await clock.advance(0)
  await player.play() // another piece of it
  release()
  expect([...shown(), reports]).toEqual(['bee', 'playing', 0, ['bee']])
})

test('counts an article that was heard as a whole, and not when the learner left something out', async () => {
  const { clock, media, player, open, reports, store } = start()
  const end = async () => {
    media.tell({ status: 'completed' })
    await clock.advance(2000)
  }
  await open(ant)
  player.pause()
  await player.play()
  await end()
  expect([reports.length, store.get('ant')?.playCount]).toEqual([1, 1])
  await player.play()
  player.seek(30_000)
  await end()
  expect(reports).toHaveLength(1)
  player.seek(0) // as its page does
  await player.play()
  await end()
  expect(reports).toHaveLength(2)
  await open(ant)
  player.seek(30_000)
  await open(bee, { positionMs: 5000 })
  await end()
  expect(reports).toHaveLength(2)
  await open(ant)
  await end()
  expect(reports).toEqual(['ant', 'ant', 'ant'])
})

test('the next start shows what was played, at rest, and goes on where it stood', async () => {
  const preferences = new FakePreferences()
  const files = new FakeFiles()
  const before = start(preferences, files)
  await before.open(bee, { album: { ...album, name: 'Stories' } })
  await before.player.switchPlaybackContext('miniPlayer')
  before.player.togglePlayMode()
  before.media.tell({ positionMs: 20_500 })
  await before.clock.advance(300)
  expect(preferences.get('global_player_state_v3')).not.toContain('audioUrl')

  const other = start(preferences, files, 'somebody else')
  await other.player.restore()
  expect(other.player.article).toBeUndefined()

  const after = start(preferences, files)
  await after.player.restore()
  expect(after.shown()).toEqual(['bee', 'idle', 20_500])
  expect(after.player.state.queue).toEqual(before.player.state.queue)
  expect([after.media.calls, after.player.isGoingOn]).toEqual([['close'], false])
  await after.open(bee)
  expect(after.shown()).toEqual(['bee', 'paused', 20_500])
  await after.player.play()
  expect(after.media.calls.slice(-2)).toEqual(['load bee at 20500', 'play'])
  after.media.tell({ positionMs: 59_500 })
  after.memory.flush()
  expect(preferences.getJson('global_player_state_v3')).toMatchObject({ positionMs: 0 })
})

test('the phone keeps no passwords of the articles that were played', async () => {
  const files = new FakeFiles()
  const { clock, open } = start(new FakePreferences(), files)
  const shareInfo = {
    id: 's',
    link: null,
    expired: 7,
    password: 'ABCD',
    isForward: true,
    learnId: 'ant',
    albumId: null,
  }
  await open({ ...ant, shareInfo })
  await clock.advance(300)
  const text = await (await files.read(playedArticlesPath(''))).text()
  expect(JSON.parse(text)).toMatchObject([{ id: 'ant', shareInfo: { id: 's', password: null } }])
})

test('what was played last is there at the next start, also when the queue was emptied', async () => {
  const preferences = new FakePreferences()
  const files = new FakeFiles()
  const before = start(preferences, files)
  for (const article of [ant, bee]) await before.open(article)
  before.media.tell({ positionMs: 20_000 })
  for (const _ of [ant, bee]) before.player.removeFromQueue(0)
  await before.clock.advance(300)
  const after = start(preferences, files)
  await after.player.restore()
  expect([after.player.state.history, after.shown()]).toEqual([
    ['ant', 'bee'],
    ['bee', 'idle', 0],
  ])
})

test('a word is heard alone, another player takes its place, and the phone steers what is heard', async () => {
  const { media, floor, controls, player, open, shown } = start()
  await open(bee, { album: { ...album, coverImage: 'https://files/cover.png' } })
  expect(controls.shown).toMatchObject({
    item: { title: 'bee', album: 'Article', artwork: 'https://files/cover.png', durationMs: 60_000 },
    isPlaying: true,
  })
  const end = floor.takeForMoment({ stop: () => {} })
  expect([media.calls.at(-1), player.state.status]).toEqual(['pause', 'playing'])
  end()
  expect(media.calls.at(-1)).toBe('play')

  controls.player?.seek?.(10_000)
  const turns: string[] = []
  const leave = player.handler.lend({ skipToNext: () => turns.push('next sentence') })
  controls.player?.skipToNext()
  leave()
  expect([turns, shown()]).toEqual([['next sentence'], ['bee', 'playing', 10_000]])
  controls.player?.skipToNext()
  expect(player.article?.id).toBe('cat')
  controls.player?.stop()
  expect(controls.shown).toBeUndefined()
})

test('a browser that allows no sound yet leaves it paused; what fails can be tried again', async () => {
  const { clock, media, player, open, shown } = start()
  media.problem = new SoundError('not-allowed')
  expect(await open(ant)).toBe(true)
  expect(shown()).toEqual(['ant', 'paused', 0])

  const isOpen = player.open(bee)
  await clock.advance(12_000)
  expect([await isOpen, ...shown()]).toEqual([false, 'bee', 'failed', 0])
  const isPlayed = player.play()
  await clock.advance(0)
  await media.settle('bee')
  expect([await isPlayed, ...shown()]).toEqual([true, 'bee', 'playing', 0])
})

test('what comes late is heard all the same, unless the learner has paused it or gone on', async () => {
  const { clock, media, player, shown } = start()
  const wait = async (article: Article) => {
    const isOpen = player.open(article)
    await clock.advance(12_000)
    expect([await isOpen, ...shown()]).toEqual([false, article.id, 'failed', 0])
  }
  await wait(ant)
  await media.settle('ant')
  expect(shown()).toEqual(['ant', 'playing', 0])

  await wait(bee)
  player.pause()
  await media.settle('bee')
  expect(shown()).toEqual(['bee', 'paused', 0])

  await wait(cat)
  const isThere = player.switchPlaybackContext('miniPlayer') // the learner leaves its page
  await clock.advance(0)
  expect(shown()).toEqual(['cat', 'loading', 0])
  await media.settle('cat')
  expect([await isThere, ...shown()]).toEqual([true, 'cat', 'playing', 0])
  expect(media.calls.filter((call) => call.startsWith('load'))).toHaveLength(4) // the last one anew, as its connection may be dead

  await wait(bee)
  void player.open(ant)
  await clock.advance(0)
  await media.settle('bee')
  await media.settle('ant')
  expect(shown()).toEqual(['ant', 'playing', 0])
})

test('counts the time away from its page, and leaves it to others who count already', async () => {
  const { player, open, sessions, study, device } = start()
  await open(ant)
  expect(sessions).toEqual([])
  device.state = 'paused'
  player.countTime()
  device.state = 'resumed'
  player.countTime()
  await player.switchPlaybackContext('miniPlayer')
  player.pause()
  expect(sessions).toEqual(['starts ant', 'ends ant', 'starts ant', 'ends ant'])
  study.currentSessionId = 'typing'
  await player.play()
  expect(sessions).toHaveLength(4)
})

test('what is deleted leaves the queue, and the next one takes its place', async () => {
  const { clock, media, player, open, store, shown } = start()
  for (const article of [cat, bee, ant]) await open(article)
  const isThere = player.switchToTrack(1)
  await clock.advance(0)
  await media.settle('bee')
  await isThere
  store.remove('bee')
  player.forgetDeleted()
  await clock.advance(0)
  await media.settle('cat')
  expect([shown(), player.state.history]).toEqual([
    ['cat', 'playing', 0],
    ['cat', 'ant'],
  ])
  player.removeFromQueue(0)
  expect(shown()[0]).toBe('cat')
  player.removeFromQueue(0)
  expect(shown()).toEqual([undefined, 'idle', 0])
})
