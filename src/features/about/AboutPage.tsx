/*
 * Draws the about page and listens for a series of taps on it. Clicks bubble up to the outer div,
 * where countTap hands their times to a TapSeries that says when the series is complete. Developer
 * mode is then switched on in DevMode, whose store the page watches, so the build number and the
 * network row appear at once. The rows lead to pages of the app, to web pages whose addresses come
 * from the profile's configuration, or to a check for updates.
 */
import { type MouseEvent, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AppPackageInfo } from '#/model/config/AppPackageInfo'
import { DevMode } from '#/model/profile/DevMode'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Icon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { AppLogo, GroupPanel, GroupView, ItemTile } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import { openWebPage } from '#/views/web/openWebPage'
import styles from './AboutPage.module.css'
import { checkForUpdate } from './checkForUpdate'
import { TapSeries } from './TapSeries'

/** The app's version, its legal pages, and the way to newer versions. Five quick taps turn developer mode on. */
export function AboutPage() {
  const sprintf = useSprintf()
  const services = useServices()
  const clock = useService(Clock)
  const navigator = useService(Navigator)
  const devMode = useService(DevMode)
  const profile = useService(ProfileStore)
  const { showToast } = useService(Toasts)
  const isDeveloper = useStore(devMode, () => devMode.devModeEnable)
  // Watched like the mode above, so that the rows open the current addresses when the
  // configuration changes while the page is open.
  const { privacyPolicyUrl, userProtocolUrl } = useStore(profile, ({ appConfigInfo }) => appConfigInfo)
  // Made once for each time the page is mounted and kept through its renders, because the series
  // has to remember earlier taps. Leaving the page forgets them.
  const [taps] = useState(() => new TapSeries())

  const countTap = ({ target }: MouseEvent) => {
    // The order matters, because tap records the tap and therefore has to come last. Taps of
    // somebody who is a developer already, and taps on a button, never reach it. The search with
    // closest goes upwards from the clicked element, so an icon inside a button counts as the
    // button.
    if (isDeveloper || (target as Element).closest('button') || !taps.tap(clock.ticks())) return
    // Not awaited: the message below shows without waiting for the setting to be stored.
    void devMode.setDevModeEnable(true)
    showToast(sprintf('Developer options are turned on'))
  }

  // With a version of 1.4.0 and a build number of 52, a developer reads "1.4.0 +52" and everybody
  // else "1.4.0".
  const { appVersion, buildNumber } = AppPackageInfo
  return (
    // biome-ignore lint/a11y: the taps are hidden from everybody
    <div className={styles.page} onClick={countTap}>
      <BasePage title={sprintf('About')} leading={<BackIconPanel />}>
        <div className={styles.app}>
          <AppLogo size={100} />
          <h2 className={styles.name}>{'Tavrino Pro'}</h2>
          <p className={styles.version} dir="ltr">
            {isDeveloper ? `${appVersion} +${buildNumber}` : appVersion}
          </p>
        </div>
        <GroupView>
          <GroupPanel padding={0}>
            <ItemTile
              title={sprintf('Acknowledgements')}
              leading={<Icon name="iconPraise" size={20} />}
              onTap={() => void navigator.navigateTo('/third-party-libraries')}
            />
            <ItemTile
              title={sprintf('Privacy Policy')}
              leading={<Icon name="lockWithPassword" size={20} />}
              onTap={() => openWebPage(navigator, sprintf('Privacy Policy'), privacyPolicyUrl)}
            />
            <ItemTile
              title={sprintf('User Protocols')}
              leading={<Icon name="protocols" size={20} />}
              onTap={() => openWebPage(navigator, sprintf('User Protocols'), userProtocolUrl)}
            />
            <ItemTile
              title={sprintf('Version Update')}
              leading={<Icon name="refresh" size={20} />}
              onTap={() => void checkForUpdate(services, { isDriving: true })}
            />
            {isDeveloper && (
              <ItemTile
                title={sprintf('Check Network')}
                leading={<Icon name="website" size={20} />}
                onTap={() => void navigator.navigateTo('/network-diagnostics')}
              />
            )}
          </GroupPanel>
        </GroupView>
      </BasePage>
    </div>
  )
}
