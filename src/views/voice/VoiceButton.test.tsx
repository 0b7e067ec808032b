import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { FakeSpeech } from '#/platform/DeviceSpeech'
import { FakeMediaControls } from '#/platform/MediaControls'
import { FakeSoundPlayer } from '#/platform/SoundPlayer'
import { renderStack } from '#/ui/testing/renderStack'
import { VoiceButton } from './VoiceButton'

test('a button shows whether its own sound is fetched or heard, and says why nothing is', async () => {
  const { services, navigator, clock } = await renderStack(null)
  let isOffline = false
  const files = {
    async open() {
      await clock.wait(100)
      return isOffline ? undefined : { data: new Blob() }
    },
    async drop() {},
  }
  const floor = new SoundFloor(new FakeMediaControls())
  const dictionary = { pronunciationMode: 'female' }
  const speech = new FakeSpeech(clock)
  const player = new WordVoicePlayer(new FakeSoundPlayer(clock), speech, files, dictionary, floor)
  services.add(WordVoicePlayer, () => player)
  const words = ['apple', 'pear']
  navigator.open({
    content: words.map((word) => <VoiceButton key={word} source={WordVoiceSource.fromText(word)} text={word} />),
  })
  const looks = () =>
    words
      .map((word) => page.getByRole('button', { name: word }).element().querySelector('[data-state]'))
      .map((icon) => icon?.getAttribute('data-state'))

  await page.getByRole('button', { name: 'apple' }).click()
  await expect.poll(looks).toEqual(['loading', 'prepared'])
  await clock.advance(100)
  await expect.poll(looks).toEqual(['playing', 'prepared'])
  await page.getByRole('button', { name: 'pear' }).click()
  await expect.poll(looks).toEqual(['prepared', 'loading'])
  await clock.advance(1100)
  await expect.poll(looks).toEqual(['prepared', 'prepared'])

  isOffline = true
  speech.hasVoice = false
  await page.getByRole('button', { name: 'pear' }).click()
  await clock.advance(100)
  await expect.element(page.getByText('Check your connection and try again.')).toBeVisible()
})
