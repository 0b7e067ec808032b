/*
 * Plays out what happens to an article's lesson on a player that other articles use too: its end,
 * repetition, interruption, recording and a hidden app. `enter` builds the lesson on a
 * hand-written player, a fake clock and a device whose state the test sets. A test moves the
 * player with `tell`, lets time pass with `clock.advance`, and compares the log in `calls` or the
 * lesson's getters. The order counts: the lesson looks at the player again when a delay is over,
 * so a `tell` before or after an `advance` can change the outcome.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Store } from '#/base/Store'
import type { ArticlePlayer } from '#/model/articleplayer/ArticlePlayer'
import { makeArticle } from '#/model/articles/testing'
import type { AppState } from '#/platform/Device'
import type { MediaStatus } from '#/platform/MediaAdapter'
import { ArticleLesson } from './ArticleLesson'

const article = makeArticle({ id: 'ant' })

/** The player that the whole app shares, as far as a page sees it. */
class Player extends Store<{
  status: MediaStatus
  mode: 'audio' | 'video'
  context: string
  id: string
  positionMs: number
  durationMs?: number
}> {
  readonly calls: string[] = []
  readonly albums: unknown[] = []
  isSegmented = false
  isLast = true
  positionMs = 0

  /**
   * The lesson compares this id with its article's to know whether the player has it, so `tell({
   * id: 'bee' })` is enough to put another article in its place.
   */
  get track() {
    return { articleId: this.state.id }
  }

  get isGoingOn() {
    return this.state.status === 'playing'
  }

  /**
   * Changes only the named fields and reaches the lesson before it returns, so that an `expect`
   * may follow without waiting.
   */
  readonly tell = (change: Partial<typeof this.state>) => this.update(change)
  readonly setSpeed = (speed: number) => void this.calls.push(`speed ${speed}`)
  readonly seek = (positionMs: number) => void this.calls.push(`seek ${positionMs}`)
  readonly pause = () => this.update({ status: 'paused' })

  play = async () => {
    this.calls.push('play')
    this.update({ status: 'playing' })
    return true
  }

  /**
   * The state changes before the promise is given back, so a lesson has its article right after
   * `open`. The log leaves out a place of 0: `open ant` is a start from the beginning, `open ant
   * at 7000` one from 7 seconds. The state's `positionMs` isn't touched.
   */
  open = async ({ id }: { id: string }, { isPlaying = true, positionMs = 0, album = undefined as unknown } = {}) => {
    this.albums.push(album)
    this.calls.push(`open ${id}${positionMs ? ` at ${positionMs}` : ''}`)
    this.update({ id, context: 'detail', status: isPlaying ? 'playing' : 'paused' })
    return true
  }

  readonly switchPlaybackContext = async (context: string) => {
    this.update({ context })
    return true
  }
}

function enter(isRepeatPlay = false, mode: 'audio' | 'video' = 'audio') {
  const clock = new FakeClock()
  const player = new Player({ status: 'idle', mode, context: 'standard', id: '', positionMs: 0 })
  let turnTo: (state: AppState) => void = () => {}
  const device = {
    onState(listener: typeof turnTo) {
      turnTo = listener
      return () => {}
    },
  }
  const settings = { speed: 1.5, state: { isRepeatPlay } as never }
  const lesson = new ArticleLesson(article, { player: player as unknown as ArticlePlayer, settings, device, clock })
  // The article is opened here, so a test begins with `ant` playing and two entries in `calls`.
  // The lesson subscribes after that, and therefore hears of the player first at the next change.
  const leave = lesson.enter({})
  const { calls } = player
  return { clock, player, calls, lesson, leave, turnTo: (state: AppState) => turnTo(state) }
}

test('at its end an article stands at its beginning, and counts as study again once it plays', async () => {
  const { clock, player, calls, lesson } = enter()
  expect(calls.splice(0)).toEqual(['speed 1.5', 'open ant'])
  player.tell({ status: 'completed' })
  // One step of 100 ms until it is finished and another until the seek; 1000 leaves room for both.
  await clock.advance(1000)
  expect([calls.splice(0), lesson.state.isFinished]).toEqual([['seek 0'], true])
  player.tell({ status: 'paused' })
  await lesson.play()
  expect([calls, lesson.state.isFinished]).toEqual([['speed 1.5', 'play'], false])
})

test('a learner who goes to another place right at the end stays there', async () => {
  const { clock, player, calls, lesson } = enter(true)
  player.tell({ status: 'completed' })
  calls.length = 0
  await clock.advance(50)
  // At 50 ms, before the first step of 100 is over: the lesson then finds the player no longer
  // `completed`, and neither finishes, seeks nor repeats.
  player.tell({ status: 'paused', positionMs: 3000 })
  await clock.advance(1000)
  expect([calls, lesson.state.isFinished]).toEqual([[], false])
})

test('however often an article begins anew, it stays in the library that its page was opened from', async () => {
  const { player, lesson } = enter()
  const album = { id: 'stories' }
  lesson.enter({ album })
  player.albums.length = 0
  // Four ways to a new opening follow: playing after the end, another sound, playing after another
  // article, and a seek while another one is there.
  player.tell({ status: 'completed' })
  await lesson.play()
  lesson.renew({ ...article, audioRevision: 'new' })
  player.tell({ id: 'bee' })
  await lesson.play()
  player.tell({ id: 'bee' })
  lesson.seek(3000)
  expect(player.albums).toEqual([album, album, album, album])
})

test('an interrupted article goes on once its page is seen again, unless the learner has paused or played something', async () => {
  const { clock, player, lesson } = enter()
  const comeBack = async () => {
    lesson.setSeen(true)
    await clock.advance(100)
    return player.isGoingOn
  }
  const interrupt = () => {
    lesson.interrupt()
    lesson.setSeen(false)
  }
  await lesson.play()
  interrupt()
  // It starts a delay of 100 ms, but the page is covered again before that is over. The second
  // `interrupt` finds silence and must not forget that the first one broke off a playing article.
  lesson.setSeen(true) // one thing leads to the next
  interrupt()
  await clock.advance(1000)
  expect(player.isGoingOn).toBe(false)
  expect(await comeBack()).toBe(true)

  interrupt()
  await player.play() // by the keys of a headset
  player.pause()
  expect(await comeBack()).toBe(false)

  await lesson.play()
  interrupt()
  player.isLast = false
  expect(await comeBack()).toBe(false)
})

test('an article that is repeated begins anew after a moment, unless the learner wants silence or has left', async () => {
  const { clock, player, calls, lesson, leave } = enter(true)
  const end = async () => {
    player.tell({ status: 'completed' })
    await clock.advance(100)
    player.tell({ status: 'paused' })
  }
  await end()
  // 100 ms have gone by in `end`, so this stops at 299, one short of the pause of 300.
  await clock.advance(199)
  expect(player.isGoingOn).toBe(false)
  await clock.advance(1)
  expect(player.isGoingOn).toBe(true)
  await end()
  lesson.pause() // for the settings, say
  await clock.advance(1000)
  expect(player.isGoingOn).toBe(false)
  await lesson.play()
  await end()
  leave()
  calls.length = 0
  await clock.advance(1000)
  expect([calls, player.state.context]).toEqual([[], 'miniPlayer'])
})

test('for a recording of the screen it is heard once, between two silences, and its end stays in sight', async () => {
  const { clock, player, calls, lesson } = enter(true)
  calls.length = 0
  lesson.record(() => calls.push('recorded'))
  // 300 ms to settle and 3000 of silence make 3300; the recording mode has been on since 300.
  await clock.advance(3299)
  expect([calls, player.isGoingOn, lesson.state.mode]).toEqual([['seek 0'], false, 'recording'])
  await clock.advance(1)
  expect(player.isGoingOn).toBe(true)
  calls.length = 0
  player.tell({ status: 'completed' })
  // The end is noticed after 100 ms and told 2900 later. Nothing but `recorded` is logged:
  // repetition is on, yet a recording neither seeks back nor starts again.
  await clock.advance(2999)
  expect(lesson.state.mode).toBe('recording')
  await clock.advance(1)
  expect([calls, lesson.state.mode]).toEqual([['recorded'], 'normal'])
})

test('a recording of an article that can’t be heard ends at once, and says so', async () => {
  const { clock, player, lesson } = enter()
  const ends: boolean[] = []
  player.play = async () => false
  lesson.record((isHeard) => ends.push(isHeard))
  await clock.advance(3300)
  expect([ends, lesson.state.mode]).toEqual([[false], 'normal'])
})

test('a recording doesn’t begin to sound once the learner does something else', async () => {
  const { clock, player, lesson } = enter()
  lesson.record(() => {})
  await clock.advance(1000)
  const end = lesson.beginEcho()
  await clock.advance(10_000)
  end()
  expect([player.isGoingOn, lesson.state.mode]).toEqual([false, 'normal'])
})

test('a film that doesn’t tell its length is as long as its sentences, or longer', () => {
  const { player, lesson } = enter()
  lesson.renew({ ...article, audioDuration: 20 })
  // max(20 × 1000, 4000) gives 20000, and max(20000, 25000) gives 25000: the length can't fall
  // behind the place.
  const lengths = [4000, 25_000].map((positionMs) => {
    player.tell({ status: 'playing', positionMs })
    return lesson.durationMs
  })
  expect(lengths).toEqual([20_000, 25_000])
})

test('while another article is heard, the page shows its own at rest, and goes on with that one', async () => {
  const { player, calls, lesson, leave } = enter()
  player.tell({ positionMs: 7000, durationMs: 9000 })
  player.tell({ id: 'bee', status: 'playing', positionMs: 0, durationMs: undefined })
  calls.length = 0
  expect([lesson.isGoingOn, lesson.toldMs, lesson.durationMs]).toEqual([false, 7000, 9000])
  lesson.pause()
  expect(player.isGoingOn).toBe(true)
  await lesson.play()
  expect(calls.splice(0)).toEqual(['speed 1.5', 'open ant at 7000'])
  player.tell({ id: 'bee' })
  const { open } = player
  // `ant` is current only a moment later, so `play` finds the article not yet open and opens it a
  // second time. It begins at 3000 because `seek` has noted the place first.
  player.open = (article, options) => Promise.resolve().then(() => open(article, options)) // like the real one
  lesson.seek(3000) // a tap on a sentence
  await lesson.play()
  expect(calls).toEqual(['speed 1.5', 'open ant at 3000', 'open ant at 3000'])
  player.tell({ id: 'bee' })
  leave()
  expect(player.state.context).toBe('detail') // of the other one's page
})

test('a page that is seen shows its article whole, whoever plays it or has just left it', () => {
  const { player, lesson } = enter()
  player.tell({ id: 'bee', context: 'miniPlayer' })
  lesson.setSeen(true)
  expect(player.state.context).toBe('miniPlayer')
  player.tell({ id: 'ant' }) // the next one of the queue
  expect(player.state.context).toBe('detail')
  player.tell({ context: 'miniPlayer' }) // another page of the same article has closed
  expect(player.state.context).toBe('detail')
  lesson.setSeen(false)
  player.tell({ context: 'miniPlayer' })
  expect(player.state.context).toBe('miniPlayer')
})

test('an article that was followed by another one at its end begins anew', async () => {
  const { player, calls, lesson } = enter()
  // A completed article is noted at 0 and not at 9000, hence no place in the log below.
  player.tell({ status: 'completed', positionMs: 9000 })
  player.tell({ id: 'bee', status: 'playing', positionMs: 0 })
  calls.length = 0
  await lesson.play()
  expect(calls).toEqual(['speed 1.5', 'open ant'])
})

test('only another version of the article is loaded anew', () => {
  const { calls, lesson } = enter()
  calls.length = 0
  lesson.renew({ ...article, title: 'Another title' })
  expect(calls).toEqual([])
  lesson.renew({ ...article, audioRevision: '2' })
  expect(calls).toEqual(['open ant'])
})

test.each([
  ['that is heard goes on', 'playing', false, true],
  ['at rest stays so', 'paused', false, false],
  ['of which another page plays pieces is left to that one', 'playing', true, false],
] as const)('when the app is left, a film %s', async (_, status, isSegmented, isHeard) => {
  const { clock, player, turnTo } = enter(false, 'video')
  player.isSegmented = isSegmented
  player.tell({ status })
  turnTo('hidden')
  // The lesson looks after 100 ms whether the film has stopped; it must have been heard at the
  // moment of hiding to be started again.
  player.tell({ status: 'paused' }) // by the browser
  await clock.advance(100)
  expect(player.isGoingOn).toBe(isHeard)
})
