import type { Services } from '#/base/Services'
import type { TextKey } from '#/i18n/AppLocalizations'
import { Device } from '#/platform/Device'
import { ProfileSlice } from './ProfileSlice'
import { ProfileStore } from './ProfileStore'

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
export class AppThemeProvider extends ProfileSlice<{ readonly appThemeMode: AppThemeMode }> {
  static make = ({ get }: Services) => new AppThemeProvider(get(ProfileStore), get(Device))

  constructor(
    profile: ProfileStore,
    private readonly device: Pick<Device, 'isDark'>,
  ) {
    super(profile, ({ themeMode }) => ({ appThemeMode: AppThemeModeUtils.fromString(themeMode) }))
  }

  get isDark(): boolean {
    const { appThemeMode } = this.state
    return appThemeMode === 'dark' || (appThemeMode === 'system' && this.device.isDark)
  }

  async setThemeModeEnum(mode: AppThemeMode): Promise<void> {
    await this.profile.change({ themeMode: mode })
  }
}
