import { useEffect, useState } from 'react'
import { useService, useServices, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { onNetworkReturn } from '#/model/config/onNetworkReturn'
import { PushTokens } from '#/model/notifications/PushTokens'
import type { SystemNotification } from '#/model/notifications/SystemNotification'
import { SystemNotificationProvider } from '#/model/notifications/SystemNotificationProvider'
import { PushService } from '#/platform/PushService'
import { IconButton } from '#/ui/controls'
import { LineIcon } from '#/ui/icon'
import { GrowingList, ScrollView } from '#/ui/list'
import { EmptyView, StatusView } from '#/ui/loading'
import { Navigator } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'
import { GroupPanel, GroupView, ItemTile } from '#/ui/panel'
import { Toasts } from '#/ui/toast'
import styles from './messages.module.css'
import { NotificationItemWidget } from './NotificationItemWidget'

const brush = 'M14.5 3.5 12 10M8 9.5l8.5 3.2M7.5 10 4 18.5l11 2L17 13M8 19.2l1.5-3.5M11.5 20l1-3'

/** The learner's inbox. */
export function NotificationListPage() {
  const sprintf = useSprintf()
  const services = useServices()
  const navigator = useService(Navigator)
  const inbox = useService(SystemNotificationProvider)
  const { showToast } = useService(Toasts)
  const { status, notifications, isHaveNext } = useStore(inbox, (state) => state)
  const push = useService(PushService)
  const tokens = useService(PushTokens)
  const [permission, setPermission] = useState(push.permission)
  useEffect(() => {
    void inbox.refresh()
    void push.clearShown()
    return onNetworkReturn(services, () => void inbox.refresh())
  }, [inbox, push, services])

  const allowPush = async () => {
    if (!(await tokens.allow())) showToast(sprintf('Notification permission denied'))
    setPermission(push.permission)
  }

  const open = ({ id }: SystemNotification) =>
    void navigator.navigateTo(`/system-notifications/detail?id=${encodeURIComponent(id)}`)
  const markAllAsRead = async () => {
    if (!(await inbox.markAllAsRead())) showToast(sprintf('Operation failed, please try again'))
  }
  return (
    <BasePage
      title={sprintf('Messages')}
      leading={<BackIconPanel />}
      decoration="right"
      actions={
        <IconButton label={sprintf('Mark All as Read')} onClick={() => void markAllAsRead()}>
          <LineIcon path={brush} size={22} />
        </IconButton>
      }
    >
      <ScrollView onRefresh={() => inbox.refresh()}>
        {(permission === 'default' || permission === 'denied') && (
          <GroupView padding="12px 16px 0">
            <GroupPanel padding={0}>
              <ItemTile
                type="switchItem"
                title={sprintf('Notify me while the app is closed')}
                value={false}
                onTap={() => void allowPush()}
              />
            </GroupPanel>
          </GroupView>
        )}
        <StatusView status={status} onRetry={() => void inbox.refresh()}>
          {notifications.length === 0 ? (
            <EmptyView text={sprintf('No Messages')} />
          ) : (
            <div className={styles.list}>
              <GrowingList
                items={notifications}
                keyOf={({ id }) => id}
                hasMore={isHaveNext}
                onLoad={() => inbox.loadMore()}
              >
                {(notification) => <NotificationItemWidget notification={notification} onTap={open} />}
              </GrowingList>
            </div>
          )}
        </StatusView>
      </ScrollView>
    </BasePage>
  )
}
