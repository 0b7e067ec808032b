import { parse } from 'valibot'
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { Store } from '#/base/Store'
import type { VoiceSource } from '#/model/voice/VoiceSource'
import type { SmartVoicePlayerState } from '#/model/voice/WordVoicePlayer'
import { ChatTtsPlaybackController } from './ChatTtsPlaybackController'
import { messageSchema } from './MessageInfo'

/** Takes a second for each sentence, and can't say "broken". */
class FakeVoice extends Store<{ status: SmartVoicePlayerState }> {
  readonly heard: string[] = []
  constructor(private readonly clock: FakeClock) {
    super({ status: 'STOPPED' })
  }
  async read({ content }: VoiceSource) {
    this.heard.push(content)
    this.update({ status: 'BUFFERING' })
    if (!content.includes('broken')) this.update({ status: 'PLAYING' })
    await this.clock.wait(1000)
    this.update({ status: content.includes('broken') ? 'ERROR' : 'COMPLETED' })
  }
  stop() {
    this.heard.push('(stop)')
  }
}

function start() {
  const clock = new FakeClock()
  const voice = new FakeVoice(clock)
  const prepared: string[] = []
  const held: boolean[] = []
  const speech = new ChatTtsPlaybackController(
    voice,
    { prepareAudio: async ({ content }) => prepared.push(content) > 0 },
    {
      takeForMoment() {
        held.push(true)
        return () => void held.push(false)
      },
    },
    clock,
  )
  const speak = (content: string, messageStatus = 'receive_going', streamRequestId = 'q') =>
    speech.speak(parse(messageSchema, { content, messageStatus, streamRequestId }))
  return { clock, voice, speech, speak, prepared, held }
}

test('says each sentence as soon as it is whole, fetches the next one meanwhile, and leaves nothing out', async () => {
  const { clock, voice, speech, speak, prepared, held } = start()
  speak('No. N')
  expect(voice.heard).toEqual(['No.'])
  speak('No. No. It is [fi')
  expect(prepared).toEqual(['No.'])
  await clock.advance(1500)
  expect(voice.heard).toEqual(['No.', 'No.'])
  speak('No. No. It is [fine](dict.word://?word=fine) now', 'done')
  await clock.advance(5000)
  expect(voice.heard).toEqual(['No.', 'No.', 'It is fine now'])
  expect([speech.state.status, held]).toEqual(['completed', [true, false]])
  speak('No. No. It is [fine](dict.word://?word=fine) now', 'done')
  expect(voice.heard).toHaveLength(3)
})

test('neither addresses nor the numbers of a list are read aloud, wherever the reply is cut while it grows', async () => {
  const card =
    '[Good morning! What would you like?](sentence://tap?text=Good%20morning!%20What%20would%20you%20like%3F&translation=%E6%97%A9)'
  const reply = `${card}\n1. It costs 3.50.\n2. See https://example.com/a?b=1. for more.`
  for (const size of [1, 7, 50, reply.length]) {
    const { clock, voice, speak } = start()
    for (let end = size; end < reply.length; end += size) speak(reply.slice(0, end))
    speak(reply, 'done')
    await clock.advance(20_000)
    const expected = ['Good morning!', 'What would you like?', 'It costs 3.50.', 'See for more.']
    expect(voice.heard, `pieces of ${size}`).toEqual(expected)
  }
})

test('a sentence that cannot be said costs no other; one that was stopped stays silent', async () => {
  const { clock, voice, speech, speak } = start()
  const states: string[] = []
  speech.subscribe(() => states.push(speech.state.status))
  speak('It is broken. Go on. And on.')
  await clock.advance(1500)
  expect(states).toEqual(['buffering', 'failed', 'buffering', 'playing'])
  speech.stop()
  speak('It is broken. Go on. And on. More.', 'done')
  speak('Next.', 'done', 'other')
  await clock.advance(5000)
  expect(voice.heard).toEqual(['It is broken.', 'Go on.', '(stop)', 'Next.'])
})
