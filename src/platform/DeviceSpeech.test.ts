/*
 * Runs BrowserSpeech against a stubbed speech synthesis, whose utterances the tests end or cancel
 * themselves. The stub lists no voices at first and announces them later, so the first speech has
 * to wait for them. Each test sets up a phone of its own, and the globals are restored after it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { BrowserSpeech } from './DeviceSpeech'

afterEach(() => vi.unstubAllGlobals())

interface Utterance {
  readonly text: string
  readonly onend?: () => void
  readonly onerror?: (event: { error: string }) => void
}

/** A phone with voices for these languages, which it names after the first question, as browsers do. */
function phoneWith(...languages: string[]) {
  const spoken: Utterance[] = []
  const voices = languages.map((lang) => ({ lang }))
  const asked = new EventTarget()
  let isAsked = false
  const end = () => spoken.at(-1)?.onend?.()
  // A plain function, because an arrow function can't be called with new.
  vi.stubGlobal('SpeechSynthesisUtterance', function (this: object, text: string) {
    Object.assign(this, { text })
  })
  vi.stubGlobal('speechSynthesis', {
    getVoices() {
      // The event is put off because the listener is added only after this call has returned the
      // empty list.
      if (!isAsked) setTimeout(() => asked.dispatchEvent(new Event('voiceschanged')))
      const known = isAsked ? voices : []
      isAsked = true
      return known
    },
    addEventListener: asked.addEventListener.bind(asked),
    speak: (utterance: Utterance) => void spoken.push(utterance),
    // Cancelling reports an error, but stop has already resolved the promise with false, so the
    // rejection has no effect.
    cancel: () => spoken.at(-1)?.onerror?.({ error: 'canceled' }),
  })
  return { spoken, end }
}

// For "en-AU" no tag matches exactly, so the first voice whose language part is "en" is taken:
// "en_US" stands before "en_GB" in the list.
test.each([
  ['the accent that is asked for', 'en-GB', 'en_GB'],
  ['another of the language where there is none', 'en-AU', 'en_US'],
  ['Chinese', 'zh-CN', 'zh-CN'],
])('takes %s', async (_, language, expected) => {
  const { spoken, end } = phoneWith('de-DE', 'en_US', 'en_GB', 'zh-CN')
  const isWhole = new BrowserSpeech().speak('apple', { language, speed: 0.8 })
  await expect.poll(() => spoken).toMatchObject([{ text: 'apple', lang: expected, rate: 0.8 }])
  end()
  expect(await isWhole).toBe(true)
})

test('says when the phone has no voice for a language', async () => {
  phoneWith('en-US')
  await expect(new BrowserSpeech().speak('苹果', { language: 'zh-CN' })).rejects.toMatchObject({ code: 'no-voice' })
})

test('stops, also before the voice is found', async () => {
  const { spoken } = phoneWith('en-US')
  const speech = new BrowserSpeech()
  const first = speech.speak('apple', { language: 'en-US' })
  // Stops the first speech while that still waits for the voices, so "apple" never reaches the
  // synthesis.
  const second = speech.speak('pear', { language: 'en-US' })
  expect(await first).toBe(false)
  await expect.poll(() => spoken).toMatchObject([{ text: 'pear' }])
  // By now "pear" is being spoken, so this stop goes through cancel.
  speech.stop()
  expect(await second).toBe(false)
})
