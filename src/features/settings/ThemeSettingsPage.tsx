import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AppThemeModeUtils, AppThemeProvider, themeModes } from '#/model/profile/AppThemeProvider'
import { Switch } from '#/ui/controls'
import { BackIconPanel, BasePage } from '#/ui/page'
import { ChoiceRow, GroupPanel, GroupView } from '#/ui/panel'
import styles from './ThemeSettingsPage.module.css'

/** Where the learner chooses the look of the app, or leaves it to the device. */
export function ThemeSettingsPage() {
  const sprintf = useSprintf()
  const theme = useService(AppThemeProvider)
  const mode = useStore(theme, (state) => state.appThemeMode)
  const isFollowing = mode === 'system'

  return (
    <BasePage title={sprintf('Interface Mode')} leading={<BackIconPanel />}>
      <GroupView>
        <GroupPanel padding={0}>
          <label className={styles.system}>
            <span>
              {sprintf('Follow System')}
              <small>
                {sprintf('When enabled, the app will switch dark mode on/off to match your system settings.')}
              </small>
            </span>
            <Switch checked={isFollowing} onChange={(isOn) => theme.setThemeModeEnum(isOn ? 'system' : 'light')} />
          </label>
        </GroupPanel>
      </GroupView>
      <GroupView title={sprintf('Select manually')}>
        <GroupPanel padding={0}>
          {AppThemeModeUtils.manualModes.map((manual) => (
            <ChoiceRow
              key={manual}
              title={sprintf(themeModes[manual])}
              isSelected={mode === manual}
              isDisabled={isFollowing}
              onSelect={() => theme.setThemeModeEnum(manual)}
            />
          ))}
        </GroupPanel>
      </GroupView>
    </BasePage>
  )
}
