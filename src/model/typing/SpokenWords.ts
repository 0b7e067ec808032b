import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { VoiceFiles } from '#/model/voice/VoiceFiles'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { WordVoicePlayer } from '#/model/voice/WordVoicePlayer'
import { type AppState, Device } from '#/platform/Device'

/** Says the words of a typing exercise, and fetches the coming ones ahead. */
export class SpokenWords {
  static make = ({ get }: Services) => new SpokenWords(get(WordVoicePlayer), get(VoiceFiles), get(Device))

  #coming: readonly string[] = []

  constructor(
    private readonly player: Pick<WordVoicePlayer, 'play'>,
    private readonly files: Pick<VoiceFiles, 'prepareAudio'>,
    private readonly device: { readonly state: AppState },
  ) {}

  /** Nobody in the street wants to hear a word because a pocket pressed a key. */
  speak(word: string) {
    if (this.device.state === 'resumed') void this.player.play(WordVoiceSource.fromText(word))
  }

  /** One after the other, until others are asked for. */
  async preload(words: readonly string[]) {
    this.#coming = words
    try {
      for (const word of words) {
        if (this.#coming !== words) return
        await this.files.prepareAudio(WordVoiceSource.fromText(word))
      }
    } catch (exception) {
      logHandle(exception, 'The next words could not be fetched ahead')
    }
  }
}
