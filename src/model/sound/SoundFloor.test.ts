import { expect, test } from 'vitest'
import { Store } from '#/base/Store'
import { FakeMediaControls, type MediaItem } from '#/platform/MediaControls'
import { type AudioHandler, SoundFloor } from './SoundFloor'

/** Goes on until it is paused, and keeps what it heard of the floor. */
class FakePlayer extends Store<{ isGoingOn: boolean; item?: MediaItem }> implements AudioHandler {
  isHeld = false

  constructor(
    private readonly floor: SoundFloor,
    private readonly title: string,
  ) {
    super({ isGoingOn: false })
  }

  get isGoingOn() {
    return this.state.isGoingOn
  }

  get isHeard() {
    return this.isGoingOn && !this.isHeld
  }

  readonly play = () => {
    this.floor.takeAsPlayer(this)
    this.update({ isGoingOn: true, item: { title: this.title, album: 'Test' } })
  }
  readonly pause = () => this.update({ isGoingOn: false })
  readonly stop = () => this.update({ isGoingOn: false, item: undefined })
  readonly skipToNext = () => {}
  readonly skipToPrevious = () => {}
  readonly hold = (isHeld: boolean) => {
    this.isHeld = isHeld
  }
}

function start() {
  const controls = new FakeMediaControls()
  const floor = new SoundFloor(controls)
  const article = new FakePlayer(floor, 'article')
  const words = new FakePlayer(floor, 'words')
  const heard = () => [article, words].filter(({ isHeard }) => isHeard).map(({ state }) => state.item?.title)
  const stopped: string[] = []
  const speaker = (name: string) => ({ stop: () => void stopped.push(name) })
  return { controls, floor, article, words, heard, stopped, speaker }
}

test('a word is heard alone, and then the player goes on', () => {
  const { floor, article, heard, stopped, speaker } = start()
  const word = speaker('word')
  article.play()
  const endFirst = floor.takeForMoment(word)
  const endSecond = floor.takeForMoment(word)
  endFirst() // it was cut off by the second
  expect(heard()).toEqual([])
  const endReply = floor.takeForMoment(speaker('reply'))
  endSecond()
  expect([heard(), stopped]).toEqual([[], ['word']])
  endReply()
  expect(heard()).toEqual(['article'])
})

test('a player that is paused during a word stays so, and one that is begun ends the word', () => {
  const { floor, article, words, heard, stopped, speaker } = start()
  article.play()
  const end = floor.takeForMoment(speaker('word'))
  article.pause()
  end()
  expect(heard()).toEqual([])

  article.play()
  const endLate = floor.takeForMoment(speaker('another'))
  words.play()
  expect([heard(), stopped]).toEqual([['words'], ['another']])
  floor.takeForMoment(speaker('a third'))
  endLate()
  expect(heard()).toEqual([])
})

test('all is silent while the learner is recorded, and stays so for one who has begun to talk by himself', () => {
  const { floor, article, heard, stopped, speaker } = start()
  article.play()
  expect([floor.isSounding, floor.isListening]).toEqual([true, false])
  const endRecording = floor.listen()
  expect([heard(), floor.isListening]).toEqual([[], true])
  endRecording()
  expect(heard()).toEqual(['article'])
  floor.takeForMoment(speaker('reply'))
  floor.listen({ endsPlayer: true })()
  expect([heard(), stopped, floor.isSounding]).toEqual([[], ['reply'], false])
})
