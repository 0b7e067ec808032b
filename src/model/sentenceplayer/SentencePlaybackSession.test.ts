import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { LastOpenedProvider } from '#/model/reading/LastOpenedProvider'
import { SoundFloor } from '#/model/sound/SoundFloor'
import type { VoiceSource } from '#/model/voice/VoiceSource'
import { FakeMediaControls } from '#/platform/MediaControls'
import { FakePreferences } from '#/platform/Preferences'
import { SentencePlaybackSession } from './SentencePlaybackSession'
import { type SentencePlaybackSettings, SentencePlaybackSettingsProvider } from './SentencePlaybackSettingsProvider'
import { type PlayedSentence, SentencePlayerHandler } from './SentencePlayerHandler'

const makeSentence = (sentence: string): PlayedSentence => ({
  id: `id of ${sentence}`,
  sentence,
  translation: `${sentence}!`,
  sourceType: 'manual',
  sourceId: null,
  sourcePosition: null,
})

/** Sentences that each sound for a second, as do their translations. */
function start(settings: Partial<SentencePlaybackSettings> = { readTranslationEnable: false }, initialIndex?: number) {
  const clock = new FakeClock()
  const preferences = new FakePreferences()
  const provider = new SentencePlaybackSettingsProvider(preferences)
  provider.change(settings)
  const timeline: string[] = []
  const fetched: string[] = []
  /** Until when the sounds are on their way. */
  const network = { readyAt: 0 }
  let isOver = () => {}
  const voice = {
    state: { status: 'COMPLETED' as const },
    read: ({ content }: VoiceSource) => {
      timeline.push(`${clock.ticks()} ${content}`)
      return new Promise<void>((resolve) => {
        isOver = resolve
        clock.after(1000, resolve)
      })
    },
    stop: () => isOver(),
  }
  const preloader = {
    findMissing: async (sources: readonly VoiceSource[]) => (clock.ticks() < network.readyAt ? sources : []),
    fetchNow: async () => {
      await clock.wait(network.readyAt - clock.ticks())
      return true
    },
    preload: async (sources: readonly VoiceSource[]) => {
      fetched.splice(0, fetched.length, ...sources.map(({ content, rateMultiplier }) => `${content} ${rateMultiplier}`))
    },
  }
  const controls = new FakeMediaControls()
  const study = { startSession: () => '', endSession: () => {}, currentSessionId: undefined }
  const floor = new SoundFloor(controls)
  const parts = {
    voice,
    preloader,
    study,
    clock,
    floor,
    device: { onNetwork: () => () => {} },
  }
  const open = (texts = ['ant', 'bee', 'cat'], initialIndex?: number) =>
    new SentencePlayerHandler(
      texts.map(makeSentence),
      provider,
      { dbLanguage: 'zh_CN' },
      new LastOpenedProvider(preferences),
      parts,
      { initialIndex },
    )
  const engine = open(undefined, initialIndex)
  const session = new SentencePlaybackSession(engine, provider)
  return { clock, provider, timeline, fetched, network, controls, floor, engine, session, open }
}

test('reads on from the card in sight, with translations, and from the last to the first', async () => {
  const { clock, session, timeline } = start({}, 2)
  session.togglePlayPause(true)
  await clock.advance(2500)
  expect(timeline).toEqual(['0 cat', '1000 cat!', '2000 ant'])
})

test('a swipe takes the sound along while it plays, and stays silent while it rests', async () => {
  const { clock, session, timeline, engine } = start()
  session.togglePlayPause(true)
  await clock.advance(500)
  session.turnTo(2)
  await clock.advance(1200)
  expect(timeline).toEqual(['0 ant', '500 cat', '1500 ant'])
  session.togglePlayPause(false)
  session.previousSentence()
  await clock.advance(5000)
  expect([engine.state.index, timeline.length]).toEqual([2, 3])
  session.togglePlayPause(true)
  await clock.advance(0)
  expect(timeline.at(-1)).toBe('6700 cat')
})

test('of what is turned to while the sound is still on its way, only the last is heard', async () => {
  const { clock, session, timeline, engine, network } = start()
  network.readyAt = 3000
  session.togglePlayPause(true)
  await clock.advance(1000)
  expect(engine.state.status).toBe('loading')
  session.nextSentence()
  await clock.advance(2500)
  expect(timeline).toEqual(['3000 bee'])
})

test('the next cards are fetched ahead as they will be heard', async () => {
  const { clock, session, fetched, provider } = start({ readTranslationEnable: false, speedMultiplier: '1.25' })
  session.togglePlayPause(true)
  await clock.advance(200)
  expect(fetched).toEqual(['bee 1.25', 'cat 1.25', 'ant 1.25'])
  session.rest()
  provider.change({ speedMultiplier: '2' })
  session.togglePlayPause(true)
  await clock.advance(200)
  expect(fetched[0]).toBe('bee 2')
})

test('a written sentence leads to the next, which is heard once, also after a way back', async () => {
  const { clock, session, timeline, engine, controls } = start({
    readTranslationEnable: false,
    playMode: 'dictation',
    loopCount: '-1',
    interval: '10',
    timeClose: 0,
  })
  session.nextAfterDictation()
  await clock.advance(5000)
  expect([timeline, engine.state]).toMatchObject([['0 bee'], { index: 1, status: 'stopped' }])
  session.turnTo(0)
  session.nextAfterDictation()
  await clock.advance(5000)
  expect(timeline).toEqual(['0 bee', '5000 bee'])
  controls.player?.play()
  await clock.advance(5000)
  controls.player?.skipToNext()
  await clock.advance(5000)
  expect(timeline.slice(2)).toEqual(['10000 bee', '15000 cat'])
})

test('what a headset cuts off is begun anew', async () => {
  const { clock, timeline, session, controls } = start({})
  session.togglePlayPause(true)
  await clock.advance(1500)
  controls.player?.pause()
  await clock.advance(500)
  controls.player?.play()
  await clock.advance(1000)
  expect(timeline).toEqual(['0 ant', '1000 ant!', '2000 ant!', '3000 bee'])
})

test('a sentence of which a word is explained meanwhile is said again', async () => {
  const { clock, timeline, session, floor } = start()
  session.togglePlayPause(true)
  await clock.advance(500)
  const giveBack = floor.takeForMoment({ stop() {} })
  await clock.advance(700)
  giveBack()
  await clock.advance(1000)
  expect(timeline).toEqual(['0 ant', '1200 ant', '2200 bee'])
})

test('a dictation begins in silence, and the other settings hold again after it', async () => {
  const { clock, session, timeline, engine, provider } = start({ readTranslationEnable: false, interval: '3' })
  session.togglePlayPause(true)
  await clock.advance(500)
  session.changeMode('dictation')
  await clock.advance(5000)
  expect([timeline, engine.state.status]).toEqual([['0 ant'], 'stopped'])
  session.changeMode('blind_listen')
  session.togglePlayPause(true)
  await clock.advance(4500)
  expect(timeline.slice(1)).toEqual(['5500 ant', '9500 bee'])
  expect(provider.state).toMatchObject({ playMode: 'blind_listen', interval: '3' })
})

test.each([
  [7, 2],
  [-1, 0],
  [undefined, 1],
])('begins at %s with card %s', (initialIndex, index) => {
  const { session, open } = start()
  session.nextSentence()
  expect(open(undefined, initialIndex).state.index).toBe(index)
  expect(open(['bee', 'ant', 'cat']).state.index).toBe(0)
})

test('the place that was chosen the last time is kept, also when nothing was played there', () => {
  const { open } = start()
  open(undefined, 2).attend()()
  expect(open().state.index).toBe(2)
})

test('whoever hides the translation no longer hears it; a dictation has a choice of its own', () => {
  const { provider } = start({})
  provider.toggleTranslationVisibility()
  provider.toggleTranslationVisibility()
  expect(provider.state).toMatchObject({ showTranslation: true, readTranslationEnable: false })
  provider.change({ playMode: 'dictation' })
  provider.toggleTranslationVisibility()
  expect(provider.isTranslationVisible).toBe(false)
  provider.change({ playMode: 'normal' })
  expect(provider.isTranslationVisible).toBe(true)
})
