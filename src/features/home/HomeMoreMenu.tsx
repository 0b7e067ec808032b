import { useService, useStore } from '#/base/react'
import { handleUrlNavigation } from '#/base/text/handleUrlNavigation'
import { useSprintf } from '#/i18n/react'
import { DeepLinkService } from '#/model/links/DeepLinkService'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Icon, LineIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { MenuPanel } from '#/ui/panel'

const gift = 'M4 12h16v9H4zM3 8h18v4H3zM12 8v13M12 8C8 8 6 3 9 3s3 5 3 5 0-5 3-5 1 5-3 5'

/** What home offers besides; the activity is the server's choice. */
export function HomeMoreMenu() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const { handleDeepLink } = useService(DeepLinkService)
  const activity =
    useStore(useService(ProfileStore), ({ appConfigInfo }) => appConfigInfo.serverConfig.giftButtonUrl) ||
    '/myInvitation'

  return (
    <MenuPanel
      items={[
        { key: '/qr-scanner', title: sprintf('Scan'), icon: 'scan_home' },
        { key: activity, title: sprintf('Activity'), icon: <LineIcon path={gift} size={20} /> },
      ]}
      icon={<Icon name="more_horiz" />}
      onSelected={({ key }) =>
        handleUrlNavigation(key, { navigateTo: (route) => navigator.navigateTo(route), handleDeepLink })
      }
    />
  )
}
