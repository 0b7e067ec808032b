import { Store } from '#/base/Store'
import type { TextKey } from '#/i18n/AppLocalizations'
import type { ProfileStore } from './ProfileStore'

/** The labels of the looks. "Classic" is a light one with some green and pictures. */
export const themeModes = {
  system: 'Follow System',
  light: 'Light Mode',
  dark: 'Dark Mode',
  classic: 'Classic Mode',
} as const satisfies Record<string, TextKey>

export type AppThemeMode = keyof typeof themeModes

export const AppThemeModeUtils = {
  fromString(text: string | null): AppThemeMode {
    const mode = text?.toLowerCase() ?? ''
    return Object.hasOwn(themeModes, mode) ? (mode as AppThemeMode) : 'system'
  },

  /** Those to choose from by hand, in their order; "system" has a switch of its own. */
  manualModes: ['classic', 'light', 'dark'],
} as const

/** The look that the learner chose. */
export class AppThemeProvider extends Store<{ readonly appThemeMode: AppThemeMode }> {
  constructor(private readonly profile: ProfileStore) {
    const read = () => ({ appThemeMode: AppThemeModeUtils.fromString(profile.state.themeMode) })
    super(read())
    profile.subscribe(() => this.update(read()))
  }

  async setThemeModeEnum(mode: AppThemeMode): Promise<void> {
    await this.profile.change({ themeMode: mode })
  }
}
