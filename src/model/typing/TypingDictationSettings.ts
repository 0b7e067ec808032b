import { readSetting } from '#/model/settings/StoredSettings'
import { typingSettings } from '#/model/settings/typingSettings'
import type { Preferences } from '#/platform/Preferences'
import { mixText } from './mixText'
import { TypingHideStrategy } from './TypingHideStrategy'

/** Which letters of a word dictation hides, by the names they are stored under. */
export const dictationModes = ['hide_all', 'hide_vowels', 'hide_consonants', 'hide_random'] as const
export type DictationMode = (typeof dictationModes)[number]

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
    const stored = readSetting(preferences, typingSettings.dictationMode)
    super({
      dictationEnabled: readSetting(preferences, typingSettings.dictationEnabled),
      mode: dictationModes.find((mode) => mode === stored) ?? 'hide_all',
      longPressHintEnabled: readSetting(preferences, typingSettings.longPressHintEnabled),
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
    this.preferences.setJson(typingSettings.dictationEnabled.key, dictationEnabled)
  }

  setDictationMode(mode: DictationMode) {
    this.update({ mode })
    this.preferences.set(typingSettings.dictationMode.key, mode)
  }

  setLongPressHintEnabled(longPressHintEnabled: boolean) {
    this.update({ longPressHintEnabled })
    this.preferences.setJson(typingSettings.longPressHintEnabled.key, longPressHintEnabled)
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
