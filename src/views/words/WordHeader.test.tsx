import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FakeClock } from '#/base/Clock'
import { ServicesContext } from '#/base/react'
import { Services } from '#/base/Services'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { SoundFloor } from '#/model/sound/SoundFloor'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { DictionaryEntry } from '#/model/words/DictionaryEntry'
import { FakeSpeech } from '#/platform/DeviceSpeech'
import { FakeMediaControls } from '#/platform/MediaControls'
import { FakeSoundPlayer } from '#/platform/SoundPlayer'
import { Toasts } from '#/ui/toast'
import { WordHeader } from './WordHeader'

async function show(word: string, fields: Partial<DictionaryEntry>) {
  const clock = new FakeClock()
  const files = { open: async () => ({ data: new Blob(['sound']) }), drop: async () => {} }
  const dictionary = { pronunciationMode: 'female' }
  const floor = new SoundFloor(new FakeMediaControls())
  const player = new WordVoicePlayer(new FakeSoundPlayer(clock), new FakeSpeech(clock), files, dictionary, floor)
  const services = new Services()
    .add(AppLocalizations, () => new AppLocalizations(async () => '{}'))
    .add(WordVoicePlayer, () => player)
    .add(Toasts, () => new Toasts(clock))
  await render(
    <ServicesContext value={services}>
      <WordHeader word={word} entry={new DictionaryEntry('interest', fields)} />
    </ServicesContext>,
  )
  return {
    clock,
    buttons: () =>
      page
        .getByRole('button')
        .elements()
        .map((button) => button.textContent),
  }
}

test('a headword is divided while it is heard, and stays so after a tap', async () => {
  const { clock } = await show('interest', { syllable: 'in-ter-est', phonetic: ['ˈɪntrəst', 'ˈɪntrəst'] })
  const headword = page.getByRole('heading')
  await expect.element(headword).toHaveTextContent('interest')
  await page.getByText('U.K.').click()
  await expect.element(headword).toHaveTextContent('in•ter•est')
  await clock.advance(10_000)
  await expect.element(headword).toHaveTextContent('interest')

  await headword.getByRole('button').click()
  await page.getByText('U.S.').click()
  await clock.advance(10_000)
  await expect.element(headword).toHaveTextContent('in•ter•est')
})

test.each([
  [[], ['U.S.']],
  [['a'], ['U.K./a/']],
  [
    ['a', 'b', 'c'],
    ['U.K./a/', 'U.S./b/'],
  ],
])('the pronunciations %j are offered as %j', async (phonetic, expected) => {
  const { buttons } = await show('Interest', { phonetic })
  expect(buttons().map((text) => text?.replace(/[^\w./]/g, ''))).toEqual(expected)
})

test('an irregular form has neither the sounds nor the syllables of its word', async () => {
  const { buttons } = await show('intrast', { syllable: 'in-ter-est', phonetic: ['a', 'b'] })
  expect(buttons()).toHaveLength(1)
})
