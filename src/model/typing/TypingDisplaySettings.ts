import { Store } from '#/base/Store'
import type { Preferences } from '#/platform/Preferences'

/** How the letters of an exercise are drawn; stored by their number. */
export const characterDisplayStyles = ['normal', 'keyboard', 'cursor'] as const
export type CharacterDisplayStyle = (typeof characterDisplayStyles)[number]

const key = 'typing_display_style'

/** The learner's preferred style of letters. */
export class TypingDisplaySettings extends Store<{ readonly displayStyle: CharacterDisplayStyle }> {
  constructor(private readonly preferences: Preferences) {
    super({ displayStyle: characterDisplayStyles[preferences.getNumber(key) ?? 0] ?? 'normal' })
  }

  setDisplayStyle(displayStyle: CharacterDisplayStyle) {
    this.update({ displayStyle })
    this.preferences.setJson(key, characterDisplayStyles.indexOf(displayStyle))
  }
}
