import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { Preferences } from '#/platform/Preferences'
import { ShortSounds } from '#/platform/ShortSounds'

const keys = {
  keySoundEnabled: 'typing_key_sound_enabled',
  wordChangeSoundEnabled: 'typing_word_change_sound_enabled',
}

const keyPress = '/assets/audio/key_press.wav'
const correct = '/assets/audio/correct.wav'
const beep = '/assets/audio/beep.wav'

interface State {
  readonly keySoundEnabled: boolean
  readonly wordChangeSoundEnabled: boolean
}

/** The sounds of typing: a click for a right letter, a chime for a finished word, a beep for a mistake. */
export class TypingAudioService extends Store<State> {
  static make = ({ get }: Services) => new TypingAudioService(get(Preferences), get(ShortSounds))

  constructor(
    private readonly preferences: Preferences,
    private readonly sounds: Pick<ShortSounds, 'load' | 'play'>,
  ) {
    super({
      keySoundEnabled: preferences.getBoolean(keys.keySoundEnabled) ?? true,
      wordChangeSoundEnabled: preferences.getBoolean(keys.wordChangeSoundEnabled) ?? true,
    })
  }

  /** Fetches the sounds, so that the first is as quick as the next. */
  preload() {
    for (const sound of [keyPress, correct, beep]) this.sounds.load(sound).catch(ignore)
  }

  setKeySoundEnabled(keySoundEnabled: boolean) {
    this.update({ keySoundEnabled })
    this.preferences.setJson(keys.keySoundEnabled, keySoundEnabled)
  }

  setWordChangeSoundEnabled(wordChangeSoundEnabled: boolean) {
    this.update({ wordChangeSoundEnabled })
    this.preferences.setJson(keys.wordChangeSoundEnabled, wordChangeSoundEnabled)
  }

  playKeySound() {
    if (this.state.keySoundEnabled) this.sounds.play(keyPress).catch(ignore)
  }

  playWordChangeSound() {
    if (this.state.wordChangeSoundEnabled) this.sounds.play(correct).catch(ignore)
  }

  /** Ends with the sound. */
  async playErrorSound(): Promise<void> {
    await this.sounds.play(beep).catch(ignore)
  }
}

/** Typing goes on in silence. */
const ignore = () => {}
