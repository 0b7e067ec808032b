/*
 * Checks the player of single sounds against a fake clock, fake sound and speech, and a table of
 * delays in place of the phone's files. A test asks for sounds without awaiting them, since they
 * end as the clock is moved on, and then compares what was played, spoken or dropped. The times in
 * `timeline` come from the same clock as the delays, and a fake sound lasts 1000 ticks, so the
 * expected moments can be added up by hand.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { FakeSpeech } from '#/platform/DeviceSpeech'
import { FakeMediaControls } from '#/platform/MediaControls'
import { FakeSoundPlayer } from '#/platform/SoundPlayer'
import type { VoiceSound } from './VoiceFiles'
import { WordVoiceSource } from './VoiceSource'
import { WordVoicePlayer } from './WordVoicePlayer'

const sound = (text: string): VoiceSound => ({ data: new Blob([text]), path: text })

/** @param answers after how long each word's sound is there; without one, it can't be had. */
function start(answers: Record<string, number>, pronunciationMode = 'female') {
  const clock = new FakeClock()
  const sounds = new FakeSoundPlayer(clock)
  const speech = new FakeSpeech(clock)
  const dropped: string[] = []
  const files = {
    async open({ content }: { content: string }) {
      // A word without an answer waits 0 ticks and is then undefined. The lookup uses `in`, so a
      // delay of 0 still counts as an answer.
      await clock.wait(answers[content] ?? 0)
      return content in answers ? sound(content) : undefined
    },
    async drop(path: string) {
      // The path of a fake sound is its word, so this list reads as words.
      dropped.push(path)
    },
  }
  const floor = new SoundFloor(new FakeMediaControls())
  const player = new WordVoicePlayer(sounds, speech, files, { pronunciationMode }, floor)
  const timeline: string[] = []
  player.subscribe(() => timeline.push(`${clock.ticks()} ${player.state.status} ${player.state.voiceSource?.content}`))
  const play = (word: string) => void player.play(WordVoiceSource.fromText(word))
  const heard = () => Promise.all(sounds.played.map(({ sound }) => (sound as Blob).text()))
  return { clock, sounds, speech, player, play, timeline, heard, dropped, files }
}

test('tells when a sound is fetched, heard and over', async () => {
  const { clock, play, timeline } = start({ apple: 200 })
  play('apple')
  await clock.advance(2000)
  expect(timeline).toEqual(['0 BUFFERING apple', '200 PLAYING apple', '1200 COMPLETED apple'])
})

test('a new sound ends the one before, and a late answer for that one is silent', async () => {
  const { clock, play, timeline, heard } = start({ apple: 0, pear: 500, plum: 100 })
  // Apple would sound until 1000 but is cut at 400. Pear's answer is due at 900, when its turn has
  // long been aborted, so `#sound` returns before playing. Plum is asked for at 500 and arrives at
  // 600. Neither ended sound reports STOPPED, because `report` is mute once its signal is aborted.
  play('apple')
  await clock.advance(400)
  play('pear')
  await clock.advance(100)
  play('plum')
  await clock.advance(5000)
  expect(await heard()).toEqual(['apple', 'plum'])
  expect(timeline.slice(2)).toEqual([
    '400 BUFFERING pear',
    '500 BUFFERING plum',
    '600 PLAYING plum',
    '1600 COMPLETED plum',
  ])
})

test.each(['stop', 'pause'] as const)('after %s nothing is heard, not even what was on its way', async (end) => {
  const { clock, player, play, timeline, heard } = start({ apple: 500 })
  play('apple')
  await clock.advance(100)
  player[end]()
  await clock.advance(5000)
  expect(await heard()).toEqual([])
  expect(timeline).toEqual(['0 BUFFERING apple', `100 ${end === 'stop' ? 'STOPPED' : 'PAUSED'} apple`])
})

test('a second tap on a sample ends it, one on another sample changes to that', async () => {
  const { clock, player, heard } = start({ Emily: 0, Adam: 0 })
  const tap = (name: string) => void player.toggle(WordVoiceSource.fromAddress(name))
  tap('Emily')
  await clock.advance(100)
  tap('Adam')
  await clock.advance(100)
  // Adam began at 100 and sounds until 1100, so this tap at 200 finds the same key still PLAYING
  // and stops it. The next tap finds STOPPED and starts it anew.
  tap('Adam')
  await clock.advance(100)
  expect(player.state.status).toBe('STOPPED')
  tap('Adam')
  await clock.advance(100)
  expect(player.state.status).toBe('PLAYING')
  expect(await heard()).toEqual(['Emily', 'Adam', 'Adam'])
})

test('a cached sound that is damaged is dropped and fetched again, once', async () => {
  const { clock, sounds, speech, player, play, heard, dropped } = start({ apple: 0 })
  // One failure uses up the first of the two attempts: the file is dropped, opened again and
  // played.
  sounds.failures.push('unreadable')
  play('apple')
  await clock.advance(100)
  expect([dropped, await heard(), player.state.status]).toEqual([['apple'], ['apple'], 'PLAYING'])

  // Two failures use up both attempts, so the device's voice takes over, in "en-US" because the
  // source names no language.
  sounds.failures.push('unreadable', 'unreadable')
  play('apple')
  await clock.advance(100)
  expect(speech.spoken).toEqual([{ text: 'apple', language: 'en-US' }])
})

test('before the first tap, when browsers refuse every sound, no file is dropped for it', async () => {
  const { clock, sounds, player, play, dropped } = start({ apple: 0 })
  // Any problem but "unreadable" is thrown on at once, past the second attempt and the device's
  // voice alike.
  sounds.failures.push('not-allowed')
  play('apple')
  await clock.advance(100)
  expect([dropped, player.state.status]).toEqual([[], 'ERROR'])
})

// `rawContent` wins over the content. For a recording it is the sole text that can be spoken, as
// the content there is an address.
test.each([
  ['a text', WordVoiceSource.fromText('a pear', { language: 'en-GB' }), { text: 'a pear', language: 'en-GB' }],
  ['the letters of a word', WordVoiceSource.fromSpellWord('cat'), { text: 'c, a, t', language: 'en-US' }],
  ['what a recording says', WordVoiceSource.fromID('7', { rawContent: 'Hello' }), { text: 'Hello', language: 'en-US' }],
  ['a translation', WordVoiceSource.fromTranslation('苹果', 'zh_CN'), { text: '苹果', language: 'zh-CN' }],
])("without a server, the device's own voice says %s", async (_, source, spoken) => {
  const { clock, speech, player } = start({})
  void player.play(source)
  await clock.advance(2000)
  expect([speech.spoken, player.state.status]).toEqual([[spoken], 'COMPLETED'])
})

test('a phone that is too full for the sound still speaks', async () => {
  const { clock, speech, player, play, files } = start({ apple: 0 })
  // The player holds this same object and looks `open` up at each call, so replacing it after
  // `start` takes effect.
  files.open = () => Promise.reject(new Error('full'))
  play('apple')
  await clock.advance(2000)
  expect([speech.spoken, player.state.status]).toEqual([[{ text: 'apple', language: 'en-US' }], 'COMPLETED'])
})

test('a sound that nobody can make ends as an error', async () => {
  const { clock, speech, player, play } = start({})
  speech.hasVoice = false
  play('apple')
  await clock.advance(100)
  expect(player.state.status).toBe('ERROR')
  // A recording without `rawContent` leaves nothing to say, whether or not the device has a voice.
  void player.play(WordVoiceSource.fromID('7'))
  await clock.advance(100)
  // The voice is back, so that the option alone keeps the device silent.
  speech.hasVoice = true
  void player.play(WordVoiceSource.fromText('apple'), { enableTTSFallback: false })
  await clock.advance(100)
  expect([speech.spoken, player.state.status]).toEqual([[], 'ERROR'])
})

test("a learner who chose the device's own voice never waits for the server, but for recordings", async () => {
  const recording = WordVoiceSource.fromID('7')
  const { clock, speech, player, play, heard } = start({ apple: 0, [recording.content]: 0 }, 'LocalPronunciationMode')
  play('apple')
  await clock.advance(2000)
  // The learner's choice outweighs the option: pear is spoken although the fallback is off.
  void player.play(WordVoiceSource.fromText('pear'), { enableTTSFallback: false })
  await clock.advance(2000)
  expect(speech.spoken.map(({ text }) => text)).toEqual(['apple', 'pear'])
  // A "direct" source ignores the chosen mode and is opened as a file.
  void player.play(recording)
  await clock.advance(2000)
  expect(await heard()).toEqual([recording.content])
})
