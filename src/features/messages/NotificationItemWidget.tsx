import { Clock } from '#/base/Clock'
import { useService, useStore } from '#/base/react'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { SystemNotification } from '#/model/notifications/SystemNotification'
import CommonStyle from '#/ui/controls/common.module.css'
import { LineIcon } from '#/ui/icon'
import { describeAge } from './describeAge'
import styles from './messages.module.css'

const bell = 'M6 16.5V11a6 6 0 0 1 12 0v5.5l1.5 1.5h-15zM10 20.5h4'
const exclamation = 'M12 4.5v9.5M12 19v.01'
const alarm = 'M12 3.5a8.5 8.5 0 1 0 0 17 8.5 8.5 0 0 0 0-17zM12 8v5M12 16v.01'

const urgencies: Readonly<Record<number, { icon: string; name: string }>> = {
  1: { icon: exclamation, name: 'raised' },
  2: { icon: alarm, name: 'urgent' },
}

interface NotificationItemWidgetProps {
  notification: SystemNotification
  onTap: (notification: SystemNotification) => void
}

/** A message in the list: how urgent it is, what it is about, and whether it has been read. */
export function NotificationItemWidget({ notification, onTap }: NotificationItemWidgetProps) {
  const sprintf = useSprintf()
  const nowMs = useService(Clock).now()
  const localeCode = useStore(useService(AppLocalizations), (state) => state.localeCode)
  const { title, content, priority, is_read, created_at } = notification
  const { icon, name } = urgencies[priority] ?? { icon: bell, name: 'normal' }
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.item}`}
      data-unread={!is_read || undefined}
      onClick={() => onTap(notification)}
    >
      <span className={styles.sign} data-urgency={name}>
        <LineIcon path={icon} size={22} />
      </span>
      <span className={styles.texts}>
        <span className={styles.head}>
          <bdi className={styles.title}>{title}</bdi>
          {!is_read && <span className={styles.dot} role="img" aria-label={sprintf('Unread')} />}
        </span>
        {content !== null && (
          <span className={`${CommonStyle.clamped} ${styles.content}`}>
            <bdi>{content}</bdi>
          </span>
        )}
        <span className={styles.time}>
          {describeAge(created_at, { nowMs, localeCode, justNow: sprintf('Just now') })}
        </span>
      </span>
    </button>
  )
}
