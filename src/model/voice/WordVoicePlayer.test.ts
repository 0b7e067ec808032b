import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeSpeech } from '#/platform/DeviceSpeech'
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
      await clock.wait(answers[content] ?? 0)
      return content in answers ? sound(content) : undefined
    },
    async drop(path: string) {
      dropped.push(path)
    },
  }
  const player = new WordVoicePlayer(sounds, speech, files, { pronunciationMode })
  const timeline: string[] = []
  player.subscribe(() => timeline.push(`${clock.ticks()} ${player.state.status} ${player.state.voiceSource?.content}`))
  const play = (word: string) => void player.play(WordVoiceSource.fromText(word))
  const heard = () => Promise.all(sounds.played.map(({ sound }) => (sound as Blob).text()))
  return { clock, sounds, speech, player, play, timeline, heard, dropped }
}

test('tells when a sound is fetched, heard and over', async () => {
  const { clock, play, timeline } = start({ apple: 200 })
  play('apple')
  await clock.advance(2000)
  expect(timeline).toEqual(['0 BUFFERING apple', '200 PLAYING apple', '1200 COMPLETED apple'])
})

test('a new sound ends the one before, and a late answer for that one is silent', async () => {
  const { clock, play, timeline, heard } = start({ apple: 0, pear: 500, plum: 100 })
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
