import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { SystemNotificationProvider } from '#/model/notifications/SystemNotificationProvider'
import { IconButton } from '#/ui/controls'
import { LineIcon, signs } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import styles from './MessagesButton.module.css'

/** The way to the inbox, with the number of unread messages. */
export function MessagesButton() {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const count = useStore(useService(SystemNotificationProvider), (state) => state.unreadCount)
  const label = sprintf('Messages')
  return (
    <IconButton
      label={count > 0 ? `${label}, ${sprintf('%s unread', count)}` : label}
      onClick={() => void navigator.navigateTo('/system-notifications')}
    >
      <LineIcon path={signs.envelope} size={22} />
      {count > 0 && <span className={styles.badge}>{count < 100 ? count : '99+'}</span>}
    </IconButton>
  )
}
