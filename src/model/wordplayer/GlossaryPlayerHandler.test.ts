/*
 * Plays short lists through the handler, joined to the real voice player, preloader and sound
 * floor, with fakes for the clock, the device and the study sessions. A test sets what is missing
 * in `late`, steers the player, moves the clock on and compares the ticks at which words began.
 * The preloader and the voice player fetch through the same function, so a change in `late`
 * reaches both at once.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { PlayPositions } from '#/model/reading/PlayPositions'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { VoicePreloader } from '#/model/voice/VoicePreloader'
import { type VoiceSource, WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import type { NetworkKind } from '#/platform/Device'
import { FakeSpeech } from '#/platform/DeviceSpeech'
import { FakeMediaControls } from '#/platform/MediaControls'
import { FakePreferences } from '#/platform/Preferences'
import { FakeSoundPlayer } from '#/platform/SoundPlayer'
import { GlossaryPlayerHandler } from './GlossaryPlayerHandler'
import { PlaybackSettingsProvider } from './PlaybackSettingsProvider'
import type { WordPlayerSettings } from './WordPlayerSettings'

/**
 * With these three off a word is a single sound, which keeps the expected times simple.
 */
const wordsOnly = { spellWordEnable: false, readExplainEnable: false, readSentenceEnable: false }

/** A player of words that each sound for a second. */
function start(words = ['ant', 'bee', 'cat'], settings: Partial<WordPlayerSettings> = wordsOnly) {
  const clock = new FakeClock()
  const sounds = new FakeSoundPlayer(clock)
  const speech = new FakeSpeech(clock)
  // Otherwise the device would speak the words whose files are missing, and the tests of waiting
  // would have nothing to wait for.
  speech.hasVoice = false
  /** When the sounds that aren't on the phone yet will be there; undefined for those that can't be had. */
  const late: Record<string, number | undefined> = {}
  const fetched: VoiceSource[] = []
  const fetching = async (source: VoiceSource) => {
    // The key decides, not the value: a word that is absent from `late` is there, while one that
    // is present with undefined can't be had.
    if (!(source.content in late)) return true
    fetched.push(source)
    const arrival = late[source.content]
    if (arrival === undefined) return false
    // An arrival is a tick on the clock, not a delay: with 60,000, a request at tick 1000 waits
    // 59,000. One that is already past waits 0.
    await clock.wait(Math.max(0, arrival - clock.ticks()))
    // From here on the word counts as cached, for `isCached` and `open` alike.
    delete late[source.content]
    return true
  }
  const files = {
    isCached: async ({ content }: VoiceSource) => !(content in late),
    prepareAudio: fetching,
    open: async (source: VoiceSource) =>
      (await fetching(source)) ? { data: new Blob([source.content]), path: source.content } : undefined,
    drop: async () => {},
  }
  const controls = new FakeMediaControls()
  const floor = new SoundFloor(controls)
  const voice = new WordVoicePlayer(sounds, speech, files, { pronunciationMode: 'female' }, floor)
  const preferences = new FakePreferences()
  const provider = new PlaybackSettingsProvider(preferences)
  // The settings are in place before the first handler is built below.
  provider.change(settings)
  const sessions: string[] = []
  const study = {
    currentSessionId: undefined as string | undefined,
    startSession(_: string, resourceId: string) {
      sessions.push(`${clock.ticks()} starts`)
      this.currentSessionId = resourceId
      return resourceId
    },
    endSession() {
      sessions.push(`${clock.ticks()} ends`)
      this.currentSessionId = undefined
    },
  }
  const positions = new PlayPositions(preferences)
  const playlist = { words, key: 'list', study: ['word_player', 'book', 'word'] as const }
  const repository = { getWordInfo: async (word: string) => new DictionaryEntry(word) }
  // Does nothing until a handler listens. `reconnect` reads the variable when it is called, so it
  // reaches the listener that was registered last.
  let tellNetwork = (_network: NetworkKind) => {}
  const device = {
    onNetwork(listener: typeof tellNetwork) {
      tellNetwork = listener
      return () => {}
    },
  }
  // A second player shares the voice, the floor and the sessions with the first, but has a
  // preloader of its own.
  const open = () => {
    const preloader = new VoicePreloader(files)
    const parts = { voice, floor, preloader, positions, study, clock, device }
    return new GlossaryPlayerHandler(playlist, repository, provider, parts)
  }
  const reconnect = () => tellNetwork('mobile')
  const player = open()
  const timeline: string[] = []
  voice.subscribe(() => {
    // Sounds that a test plays directly on the voice are listed too, among the words.
    if (voice.state.status === 'PLAYING') timeline.push(`${clock.ticks()} ${voice.state.voiceSource?.content}`)
  })
  return {
    clock,
    controls,
    sounds,
    voice,
    late,
    fetched,
    provider,
    positions,
    player,
    open,
    timeline,
    sessions,
    reconnect,
  }
}

test('reads the words in turn, each as often as wanted with a pause after it, and begins again', async () => {
  // One reading takes 4000 ticks, 1000 of sound and 3000 of pause. Two readings make 8000 a word,
  // so the list of two begins again at 16,000.
  const { clock, player, timeline, positions } = start(['ant', 'bee'], { ...wordsOnly, loopCount: '2', interval: '3' })
  player.play()
  await clock.advance(17_000)
  expect(timeline).toEqual(['0 ant', '4000 ant', '8000 bee', '12000 bee', '16000 ant'])
  player.skipToIndex(1)
  // No time passes, but work that is already due gets its turn.
  await clock.advance(0)
  expect(positions.get('list', 2)).toBe(1)
})

test('"∞" stays at a word until the learner goes on', async () => {
  const { clock, player, timeline } = start(['ant', 'bee'], { ...wordsOnly, loopCount: '-1' })
  player.play()
  await clock.advance(2500)
  // The third "ant" began at 2000 and is cut in the middle; "bee" starts at once and repeats in
  // its turn.
  player.skipToNext()
  await clock.advance(1500)
  expect(timeline).toEqual(['0 ant', '1000 ant', '2000 ant', '2500 bee', '3500 bee'])
})

test('a new loop count holds for the word that is read on', async () => {
  const { clock, player, provider, timeline } = start(['ant', 'bee'], { ...wordsOnly, loopCount: '-1' })
  player.play()
  await clock.advance(1500)
  player.pause()
  // One reading is complete and a second was cut off, so a count of 1 is already reached and "bee"
  // comes next.
  provider.change({ loopCount: '1' })
  player.play()
  await clock.advance(500)
  expect(timeline).toEqual(['0 ant', '1000 ant', '1500 bee'])
})

test('waits for a word that comes late, and goes on without a break in the study time', async () => {
  const { clock, player, timeline, late, fetched, sessions } = start(undefined, {
    ...wordsOnly,
    speedMultiplier: '0.8',
  })
  // At speed 0.8 a sound lasts 1000 / 0.8 = 1250 ticks. "ant" is over at 1250, the player then
  // waits until 60,000, and "cat" follows at 61,250.
  late.bee = 60_000
  player.play()
  await clock.advance(2000)
  expect(player.state).toMatchObject({ status: 'loading', index: 1, item: { title: 'bee' } })
  await clock.advance(61_000)
  expect(timeline).toEqual(['0 ant', '60000 bee', '61250 cat', '62500 ant'])
  // Speed is part of what is asked of the server, so sounds fetched ahead must carry the same one
  // as those played.
  expect(new Set(fetched.map(({ rateMultiplier }) => rateMultiplier))).toEqual(new Set([0.8]))
  expect(sessions).toEqual(['0 starts'])
})

test.each(['pause', 'stop'] as const)('after %s nothing is heard, not even what was on its way', async (end) => {
  const { clock, player, timeline, late } = start(undefined, { ...wordsOnly, interval: '1' })
  late.bee = 5000
  player.play()
  // Counted from each `play`, 500 lies within a sound, 1000 at its end and 2000 at the end of the
  // pause after it.
  for (const moment of [500, 1000, 2000]) {
    await clock.advance(moment)
    player[end]()
    const heard = timeline.length
    // Long enough for "bee", due at 5000, to arrive while the player is stopped, and for any later
    // word to betray itself.
    await clock.advance(20_000)
    expect([timeline.length, player.state.status]).toEqual([heard, 'stopped'])
    player.play()
  }
})

test('stops by itself after the word at which the time is over', async () => {
  const { clock, player, timeline, sessions } = start(undefined, { ...wordsOnly, interval: '10', timeClose: 0 })
  player.play()
  await clock.advance(20 * 60_000)
  // A word begins every 11,000 ticks, 1000 of sound and 10,000 of pause. The one that fits the
  // pattern starts at 82 × 11,000 = 902,000, and nothing follows it in the remaining time.
  expect(timeline.at(-1)).toMatch(/^90\d{4} /)
  expect(player.state.status).toBe('stopped')
  expect(sessions).toEqual(['0 starts', expect.stringMatching(/^90\d{4} ends$/)])
})

test('a sound that the learner taps is heard until it ends or is stopped, then the words go on', async () => {
  const { clock, player, voice, timeline } = start()
  player.play()
  await clock.advance(500)
  // "ant" is cut at 500 and not read again: when the tapped sound ends at 1500, "bee" is next.
  void voice.play(WordVoiceSource.fromText('tapped'))
  await clock.advance(1500)
  void voice.play(WordVoiceSource.fromText('tapped'))
  await clock.advance(500)
  voice.stop()
  await clock.advance(500)
  expect(timeline).toEqual(['0 ant', '500 tapped', '1500 bee', '2000 tapped', '2500 cat'])
})

test('a call ends the reading, and the study time with it', async () => {
  const { clock, player, sounds, sessions } = start()
  player.play()
  await clock.advance(500)
  // Stops the sound beneath the voice player, which nobody asked to stop. The reading ends here,
  // whereas after `voice.stop()` on a tapped sound it goes on.
  sounds.stop()
  await clock.advance(5000)
  expect([player.state.status, sessions]).toEqual(['stopped', ['0 starts', '500 ends']])
})

test('waits in a tunnel, and goes on with the network or after a while, until the time is over', async () => {
  const { clock, player, late, timeline, sessions, reconnect } = start(undefined, { ...wordsOnly, timeClose: 0 })
  // Undefined makes each fetch fail at once instead of waiting.
  const enterTunnel = () => Object.assign(late, { ant: undefined, bee: undefined, cat: undefined })
  const leaveTunnel = () => {
    for (const word of Object.keys(late)) delete late[word]
  }
  enterTunnel()
  player.play()
  await clock.advance(50_000)
  expect([player.state, timeline]).toMatchObject([{ status: 'waiting', index: 2 }, []])
  leaveTunnel()
  // The word at which the player waited, index 2, is the first one heard.
  reconnect()
  await clock.advance(1500)
  expect(timeline).toEqual(['50000 cat', '51000 ant'])

  enterTunnel()
  await clock.advance(1000)
  // The network isn't announced this time. "ant" ended at 52,000, and the player tries again by
  // itself 30,000 ticks later.
  leaveTunnel()
  await clock.advance(30_000)
  expect(timeline.slice(2)).toEqual(['82000 ant'])

  enterTunnel()
  await clock.advance(20 * 60_000)
  leaveTunnel()
  // An even number of entries means that each start of a session has its end.
  expect([player.state.status, sessions.length % 2]).toEqual(['stopped', 0])
})

test("the phone's controls belong to the player that was begun last, and steer it", async () => {
  const { clock, controls, player, open, timeline } = start()
  const other = open()
  // Opening a player doesn't claim the controls; playing does.
  expect(controls.player).toBeUndefined()
  player.play()
  await clock.advance(500)
  expect(controls.shown).toEqual({ item: { title: 'ant', album: 'Words' }, isPlaying: true })
  // Going back from the first word leads round to the last.
  controls.player?.skipToPrevious()
  await clock.advance(500)
  expect(controls.shown?.item.title).toBe('cat')
  controls.player?.pause()
  expect(controls.shown?.isPlaying).toBe(false)
  // "cat" was cut off at 1000, and playing on goes to the word after it, which is "ant" again.
  controls.player?.play()
  await clock.advance(500)
  expect(timeline).toEqual(['0 ant', '500 cat', '1000 ant'])

  // The other player begins its own list at "ant" and stops the first one, as both share the
  // floor.
  other.play()
  await clock.advance(500)
  expect([player.state.status, timeline.slice(3)]).toEqual(['stopped', ['1500 ant']])
  // A player that has lost the controls must not clear them for the one that holds them now. The
  // last `stop` below comes from the holder, and does clear them.
  player.stop() // its page closes late
  expect(controls.shown?.isPlaying).toBe(true)
  player.play()
  await clock.advance(500)
  expect(other.state.status).toBe('stopped')
  player.stop()
  expect([controls.shown, controls.player]).toEqual([undefined, undefined])
})
