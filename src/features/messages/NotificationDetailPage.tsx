import { useEffect, useState } from 'react'
import { formatDate } from '#/base/dates/formatDate'
import { useIsMounted, useService } from '#/base/react'
import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import type { SystemNotification } from '#/model/notifications/SystemNotification'
import { SystemNotificationProvider } from '#/model/notifications/SystemNotificationProvider'
import { SystemNotificationRepository } from '#/model/notifications/SystemNotificationRepository'
import { LineIcon, signs } from '#/ui/icon'
import { ScrollView } from '#/ui/list'
import { StatusView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'
import styles from './messages.module.css'

/** One message, as the server has it now. It counts as read, whether it was opened in the inbox or by a notice. */
export function NotificationDetailPage({ id }: { id: string }) {
  const sprintf = useSprintf()
  const repository = useService(SystemNotificationRepository)
  const inbox = useService(SystemNotificationProvider)
  const isMounted = useIsMounted()
  const [notification, setNotification] = useState<SystemNotification>()
  const [failure, setFailure] = useState<TextKey>()

  const load = async () => {
    setFailure(undefined)
    const answer = await repository.getNotification(id)
    if (answer.ok && !answer.value.is_read) void inbox.markAsRead(id)
    if (!isMounted.current) return
    if (answer.ok) setNotification(answer.value)
    else setFailure(answer.error.kind === 'refused' ? 'Notification Not Found' : 'Unable to Load Notification')
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: the newest `load` does
  useEffect(() => void load(), [id])

  return (
    <BasePage title={sprintf('Message Detail')} leading={<BackIconPanel />} decoration="right">
      <ScrollView>
        <StatusView
          status={failure ? 'failed' : notification ? 'ready' : 'loading'}
          failure={failure && sprintf(failure)}
          onRetry={() => void load()}
        >
          {notification && (
            <article className={styles.message}>
              <h2>
                <bdi>{notification.title}</bdi>
              </h2>
              <p className={styles.written}>
                <LineIcon path={signs.clock} size={16} />
                <time dateTime={notification.created_at.toISOString()}>
                  {formatDate(notification.created_at, 'yyyy-MM-dd HH:mm')}
                </time>
              </p>
              <p className={styles.body} dir="auto">
                {notification.content}
              </p>
            </article>
          )}
        </StatusView>
      </ScrollView>
    </BasePage>
  )
}
