import { createElement } from 'react'
import { lazyPage, type Routes } from '#/ui/navigator'

const NotificationListPage = lazyPage(() => import('./NotificationListPage'), 'NotificationListPage')
const NotificationDetailPage = lazyPage(() => import('./NotificationDetailPage'), 'NotificationDetailPage')

export const messageRoutes: Routes = {
  '/system-notifications': () => createElement(NotificationListPage),
  '/system-notifications/detail': (parameters) => {
    const id = parameters.get('id')
    return id ? createElement(NotificationDetailPage, { id }) : createElement(NotificationListPage)
  },
}
