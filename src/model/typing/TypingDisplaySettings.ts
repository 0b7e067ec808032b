import { Store } from '#/base/Store'
import { readSetting } from '#/model/settings/StoredSettings'
import { typingSettings } from '#/model/settings/typingSettings'
import type { Preferences } from '#/platform/Preferences'

/** How the letters of an exercise are drawn; stored by their number. */
export const characterDisplayStyles = ['normal', 'keyboard', 'cursor'] as const
export type CharacterDisplayStyle = (typeof characterDisplayStyles)[number]

const setting = typingSettings.displayStyle

/** The learner's preferred style of letters. */
export class TypingDisplaySettings extends Store<{ readonly displayStyle: CharacterDisplayStyle }> {
  constructor(private readonly preferences: Preferences) {
    super({ displayStyle: characterDisplayStyles[readSetting(preferences, setting)] ?? 'normal' })
  }

  setDisplayStyle(displayStyle: CharacterDisplayStyle) {
    this.update({ displayStyle })
    this.preferences.setJson(setting.key, characterDisplayStyles.indexOf(displayStyle))
  }
}
