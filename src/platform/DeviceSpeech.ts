import type { Clock } from '#/base/Clock'
import type { Off } from '#/base/Store'
import { FakeSoundPlayer, SoundError, type SoundOptions } from './SoundPlayer'

interface SpeechOptions extends SoundOptions {
  /** A tag such as "en-GB". */
  readonly language: string
}

/** The phone's own voices. They need no network, but a phone may lack one for a language, and Linux often has none. */
export abstract class DeviceSpeech {
  static make = (): DeviceSpeech => new BrowserSpeech()

  /** Ends with the speech: true when it was heard to its end, false when it was stopped. Fails with a SoundError. */
  abstract speak(text: string, options: SpeechOptions): Promise<boolean>
  abstract stop(): void
}

/** Browsers gather the voices after the first question. */
const patienceMs = 1000

export class BrowserSpeech extends DeviceSpeech {
  #stop: Off = () => {}

  async speak(text: string, { language, speed = 1, onStart = () => {} }: SpeechOptions) {
    this.stop()
    let isStopped = false
    this.#stop = () => {
      isStopped = true
    }
    const voice = await findVoice(language)
    if (isStopped) return false
    if (!voice) throw new SoundError('no-voice', `The device has no voice for ${language}`)
    return new Promise<boolean>((resolve, reject) => {
      const utterance = new SpeechSynthesisUtterance(text)
      utterance.voice = voice
      utterance.lang = voice.lang
      utterance.rate = speed
      utterance.onstart = onStart
      utterance.onend = () => resolve(true)
      utterance.onerror = ({ error }) => reject(new SoundError(error === 'not-allowed' ? error : 'no-voice', error))
      this.#stop = () => {
        resolve(false)
        speechSynthesis.cancel()
      }
      speechSynthesis.speak(utterance)
    })
  }

  stop() {
    this.#stop()
  }
}

async function findVoice(language: string): Promise<SpeechSynthesisVoice | undefined> {
  if (speechSynthesis.getVoices().length === 0)
    await new Promise((resolve) => {
      speechSynthesis.addEventListener('voiceschanged', resolve, { once: true })
      setTimeout(resolve, patienceMs)
    })
  const tagOf = ({ lang }: SpeechSynthesisVoice) => lang.replace('_', '-').toLowerCase() // as Android writes them
  const wanted = language.toLowerCase()
  const voices = speechSynthesis.getVoices()
  return (
    voices.find((voice) => tagOf(voice) === wanted) ??
    voices.find((voice) => tagOf(voice).split('-')[0] === wanted.split('-')[0])
  )
}

/** Says nothing, a second of a test's clock for each text. */
export class FakeSpeech extends DeviceSpeech {
  readonly spoken: { readonly text: string; readonly language: string }[] = []
  hasVoice = true
  readonly #player: FakeSoundPlayer

  constructor(clock: Pick<Clock, 'after'>) {
    super()
    this.#player = new FakeSoundPlayer(clock)
  }

  async speak(text: string, { language, ...options }: SpeechOptions) {
    if (!this.hasVoice) throw new SoundError('no-voice')
    this.spoken.push({ text, language })
    return this.#player.play(text, options)
  }

  stop() {
    this.#player.stop()
  }
}
