import type { Services } from '#/base/Services'
import { VoicePreloader } from '#/model/voice/VoicePreloader'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { type AppState, Device } from '#/platform/Device'

/** Says the words of a typing exercise, and fetches the coming ones ahead. */
export class SpokenWords {
  static make = (services: Services) =>
    new SpokenWords(services.get(WordVoicePlayer), VoicePreloader.open(services), services.get(Device))

  constructor(
    private readonly player: Pick<WordVoicePlayer, 'play'>,
    private readonly preloader: Pick<VoicePreloader, 'preload'>,
    private readonly device: { readonly state: AppState },
  ) {}

  /** Nobody in the street wants to hear a word because a pocket pressed a key. */
  speak(word: string) {
    if (this.device.state === 'resumed') void this.player.play(WordVoiceSource.fromText(word))
  }

  preload(words: readonly string[]): Promise<void> {
    return this.preloader.preload(words.map((word) => WordVoiceSource.fromText(word)))
  }
}
