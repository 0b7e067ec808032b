import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { ProfileStore } from '#/model/profile/ProfileStore'
import { Arrow } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import { GroupPanel, GroupView } from '#/ui/panel'
import { AccountAvatar } from '#/views/avatar/AccountAvatar'
import styles from './AccountBlock.module.css'

/** Who is signed in, or the way to do so. */
export function AccountBlock() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const user = useStore(useService(ProfileStore), (profile) => profile.user)
  const name = user?.username // the device's own account has none
  return (
    <GroupView>
      <GroupPanel padding={0}>
        <button
          type="button"
          className={styles.account}
          onClick={() => void navigator.navigateTo(name ? '/account' : '/login')}
        >
          <AccountAvatar url={name && user.avatarUrl} />
          <span className={styles.texts}>
            <span className={styles.name}>
              <bdi>{name || sprintf('Tap to login')}</bdi>
            </span>
            <span className={styles.second}>{sprintf(name ? 'User' : 'Log in to use all features')}</span>
          </span>
          <Arrow />
        </button>
      </GroupPanel>
    </GroupView>
  )
}
