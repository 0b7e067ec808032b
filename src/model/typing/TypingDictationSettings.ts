import type { Preferences } from '#/platform/Preferences'
import { mixText } from './mixText'
import { TypingHideStrategy } from './TypingHideStrategy'

/** Which letters of a word dictation hides, by the names they are stored under. */
export const dictationModes = ['hide_all', 'hide_vowels', 'hide_consonants', 'hide_random'] as const
export type DictationMode = (typeof dictationModes)[number]

const keys = {
  dictationEnabled: 'typing_dictation_enabled',
  mode: 'typing_dictation_mode',
  longPressHintEnabled: 'typing_long_press_hint_enabled',
}

interface State {
  readonly dictationEnabled: boolean
  readonly mode: DictationMode
  readonly longPressHintEnabled: boolean
}

/** Hides letters of single words, as the learner has chosen. */
export class TypingDictationSettings extends TypingHideStrategy<State> {
  /** `given` takes the place of what is stored; it is stored itself only when the learner changes it. */
  constructor(
    private readonly preferences: Preferences,
    given: Partial<State> = {},
  ) {
    const stored = preferences.get(keys.mode)
    super({
      dictationEnabled: preferences.getBoolean(keys.dictationEnabled) ?? false,
      mode: dictationModes.find((mode) => mode === stored) ?? 'hide_all',
      longPressHintEnabled: preferences.getBoolean(keys.longPressHintEnabled) ?? true,
      ...given,
    })
  }

  /** For a dictation that hides everything, whatever the learner has chosen for practice. */
  static enabled(preferences: Preferences): TypingDictationSettings {
    return new TypingDictationSettings(preferences, {
      dictationEnabled: true,
      mode: 'hide_all',
      longPressHintEnabled: true,
    })
  }

  get isHidingActive() {
    return this.state.dictationEnabled
  }

  get longPressHintEnabled() {
    return this.state.longPressHintEnabled
  }

  setDictationEnabled(dictationEnabled: boolean) {
    this.update({ dictationEnabled })
    this.preferences.setJson(keys.dictationEnabled, dictationEnabled)
  }

  setDictationMode(mode: DictationMode) {
    this.update({ mode })
    this.preferences.set(keys.mode, mode)
  }

  setLongPressHintEnabled(longPressHintEnabled: boolean) {
    this.update({ longPressHintEnabled })
    this.preferences.setJson(keys.longPressHintEnabled, longPressHintEnabled)
  }

  shouldHideCharacter(character: string, index: number): boolean {
    if (!this.state.dictationEnabled || !/^[a-z]/i.test(character)) return false
    const isVowel = /^[aeiou]/i.test(character)
    switch (this.state.mode) {
      case 'hide_all':
        return true
      case 'hide_vowels':
        return isVowel
      case 'hide_consonants':
        return !isVowel
      case 'hide_random':
        return (mixText(character) + index) % 2 === 0
    }
  }
}
