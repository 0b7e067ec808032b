import { logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { ShortSounds } from '#/platform/ShortSounds'

/** The sounds of a right and a wrong answer. One that comes while another is heard is left out. */
export class SoundEffectPlayer {
  static make = ({ get }: Services) => new SoundEffectPlayer(get(ShortSounds))

  #isBusy = false

  constructor(private readonly sounds: Pick<ShortSounds, 'play'>) {}

  playCorrectSound(): Promise<void> {
    return this.#play('correct')
  }

  playWrongSound(): Promise<void> {
    return this.#play('wrong')
  }

  async #play(answer: 'correct' | 'wrong') {
    if (this.#isBusy) return
    this.#isBusy = true
    try {
      await this.sounds.play(`/assets/voice/${answer}_sound.mp3`)
    } catch (exception) {
      logHandle(exception, `Error playing ${answer} sound`)
    }
    this.#isBusy = false
  }
}
