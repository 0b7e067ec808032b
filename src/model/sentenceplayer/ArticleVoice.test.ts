import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Store } from '#/base/Store'
import type { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { MediaStatus } from '#/platform/MediaAdapter'
import { ArticleVoice } from './ArticleVoice'
import { findCommonArticleId, getSentenceSegment } from './articleSegments'

/** An article of a minute that plays at the speed of the clock. */
class PlayedArticle extends Store<{ status: MediaStatus; context: string; mode: string; positionMs: number }> {
  article = { id: 'ants', audioUrl: 'ants.mp3' }
  speed = 1
  readonly calls: string[] = []
  #stoodAt = 0
  #since = 0
  #isPausing = false

  constructor(
    private readonly clock: FakeClock,
    mode = 'audio',
  ) {
    super({ status: 'playing', context: 'detail', mode, positionMs: 0 })
  }

  get positionMs() {
    const playedMs = this.state.status === 'playing' ? this.clock.ticks() - this.#since : 0
    return this.#stoodAt + playedMs * this.speed
  }
  retainSegmentedPlaybackControl() {
    this.calls.push('held')
    return () => void this.calls.push('released')
  }
  setSpeed(speed: number) {
    this.speed = speed
  }
  /** As with a browser's media, what is told comes before what is done. */
  seek(positionMs: number) {
    this.update({ positionMs })
    this.#stoodAt = positionMs
    this.#since = this.clock.ticks()
    this.calls.push(`${this.clock.ticks()} at ${positionMs}`)
  }
  async play() {
    this.#isPausing = false
    this.tell('playing')
    return true
  }
  pause() {
    if (this.state.status !== 'playing') return
    this.calls.push(`${this.clock.ticks()} paused`)
    this.#isPausing = true
    this.clock.after(1, () => this.#isPausing && this.tell('paused'))
  }
  async switchPlaybackContext(context: string) {
    this.update({ context })
    return true
  }
  tell(status: MediaStatus) {
    this.#stoodAt = this.positionMs
    this.#since = this.clock.ticks()
    this.update({ status })
  }
}

function start(mode?: string) {
  const clock = new FakeClock()
  const player = new PlayedArticle(clock, mode)
  const voice = new ArticleVoice(player as unknown as ArticlePlayer, clock, 'ants')
  const read = (startMs: number, endMs: number, rateMultiplier = 1) =>
    voice.read(WordVoiceSource.fromText('Ants.', { rateMultiplier, extra: { startMs, endMs } }))
  return { clock, player, voice, read }
}

test('plays each piece from its beginning to its end, at its speed', async () => {
  const { clock, player, voice, read } = start()
  const giveBack = voice.borrow()
  const isOver = read(12_000, 14_020, 2)
  await clock.advance(1500)
  await isOver
  expect(voice.state.status).toBe('COMPLETED')
  giveBack()
  expect(player.calls).toEqual(['held', '0 paused', '0 at 12000', '1000 paused', 'released'])
  expect(player.speed).toBe(1)
})

test('goes back to a piece that lies before', async () => {
  const { clock, player, voice, read } = start()
  voice.borrow()
  for (const startMs of [8000, 1000]) {
    const isOver = read(startMs, startMs + 1020)
    await clock.advance(1000)
    await isOver
  }
  expect(player.calls.slice(2)).toEqual(['0 at 8000', '1000 paused', '1000 at 1000', '2000 paused'])
})

test.each<[string, (player: PlayedArticle, voice: ArticleVoice) => void, string]>([
  ['a call comes in', (player) => player.tell('paused'), 'STOPPED'],
  ['the learner pauses', (_, voice) => voice.stop(), 'STOPPED'],
  ['the sound can not be had', (player) => player.tell('failed'), 'ERROR'],
  ['the recording ends early', (player) => player.tell('completed'), 'COMPLETED'],
])('ends when %s', async (_, happen, status) => {
  const { clock, player, voice, read } = start()
  voice.borrow()
  const isOver = read(0, 5000)
  await clock.advance(1000)
  happen(player, voice)
  await isOver
  expect(voice.state.status).toBe(status)
})

test('waits for sound that comes late, and leaves an article alone that the learner opened meanwhile', async () => {
  const { clock, player, voice, read } = start()
  voice.borrow()
  const isOver = read(0, 1020)
  await clock.advance(100)
  player.tell('buffering')
  await clock.advance(5000)
  expect(voice.state.status).toBe('PLAYING')
  player.article = { id: 'bees', audioUrl: 'bees.mp3' }
  await player.play()
  await isOver
  await read(0, 1020)
  expect(player.state.status).toBe('playing')
})

test('what can no longer be heard does not pass for heard, which would turn card after card', async () => {
  const { clock, player, voice, read } = start()
  voice.borrow()
  const isOver = read(0, 1020)
  await clock.advance(1000)
  await isOver
  player.article = { id: 'bees', audioUrl: 'bees.mp3' }
  await read(1020, 2000)
  expect(voice.state.status).toBe('STOPPED')
})

test('a film is only heard meanwhile; the player of another site stays where it is', () => {
  const framed = start('youtube')
  framed.voice.borrow()
  expect(framed.player.state.context).toBe('detail')
  const { player, voice } = start('video')
  const giveBack = voice.borrow()
  expect(player.state.context).toBe('miniPlayer')
  giveBack()
  expect(player.state.context).toBe('detail')
})

const place = (position: object | string, sourceId = 'ants', sourceType = 'article') => ({
  sourceType,
  sourceId,
  sourcePosition: typeof position === 'string' ? position : JSON.stringify(position),
})

test.each([
  [{ start: 1.5, end: 1.5 }, undefined],
  [
    { start: '0', end: '2.4' },
    { startMs: 0, endMs: 2400 },
  ],
  [
    { start: 'x', segmentStart: 3, end: 5 },
    { startMs: 3000, endMs: 5000 },
  ],
  [{ start: -1, end: 5 }, undefined],
  ['{"start":', undefined],
])('finds in %j the piece %j', (position, segment) => {
  expect(getSentenceSegment(place(position))).toEqual(segment)
})

test('only sentences of one article that all have their place are played from it', () => {
  const there = { start: 0, end: 1 }
  expect(findCommonArticleId([place(there), place(there, ' ants ')])).toBe('ants')
  for (const other of [place(there, 'bees'), place({}), place(there, 'ants', 'manual')])
    expect(findCommonArticleId([place(there), other])).toBeUndefined()
  expect(findCommonArticleId([])).toBeUndefined()
})
