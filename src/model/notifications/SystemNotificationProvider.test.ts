import { expect, test } from 'vitest'
import { duringNext } from '#/base/timing/testing'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import { SystemNotificationProvider } from './SystemNotificationProvider'
import { SystemNotificationRepository } from './SystemNotificationRepository'

function openInbox(answer: (path: string) => ResultData, renewSession = async () => false) {
  const http = new FakeHttp((path) => answer(path.replace('/bff/api/v1/notifications', '')))
  const repository = new SystemNotificationRepository(http, { bffBaseUrl: '/bff' }, { renewSession })
  return { inbox: new SystemNotificationProvider(repository), http }
}
const success = (result: unknown): ResultData => ({ code: 200, result })
const page = (ids: readonly number[], isHaveNext = false) =>
  success({ records: ids.map((id) => ({ id })), page: { isHaveNext } })

test('a failed question leaves the count and the rows', async () => {
  let isDown = false
  const { inbox } = openInbox((path) =>
    isDown ? { code: 500 } : path === '/unread-count' ? success({ unread_count: 3 }) : page([5, 4]),
  )
  await inbox.refresh()
  isDown = true
  expect(await inbox.refresh()).toBe(false)
  expect(await inbox.markAllAsRead()).toBe(false)
  expect(inbox.state).toMatchObject({ status: 'ready', unreadCount: 3, notifications: [{ id: '5' }, { id: '4' }] })
  inbox.beginAnew()
  await inbox.refresh()
  expect(inbox.state).toMatchObject({ status: 'failed', unreadCount: 0, notifications: [] })
})

test('the next page follows the last message; an empty one ends the list', async () => {
  const pages = [page([5, 4], true), page([], true)]
  const { inbox, http } = openInbox((path) =>
    path === '/unread-count' ? success({ unread_count: 0 }) : (pages.shift() as ResultData),
  )
  await inbox.refresh()
  await inbox.loadMore()
  expect(http.requests.at(-1)?.options.params).toEqual({ pageSize: 20, lastListId: '4' })
  expect(inbox.state).toMatchObject({ isHaveNext: false, notifications: [{ id: '5' }, { id: '4' }] })
})

test.each([undefined, '', 'soon'])('a message of the time %j is one of now', async (created_at) => {
  const { inbox } = openInbox(() => success({ records: [{ id: 5, created_at }], page: { isHaveNext: false } }))
  await inbox.refresh()
  const age = Date.now() - (inbox.state.notifications[0]?.created_at.getTime() ?? 0)
  expect(age).toBeLessThan(24 * 60 * 60 * 1000)
})

test('an ended session is renewed once', async () => {
  let renewals = 0
  const { inbox, http } = openInbox(
    () => ({ code: 4001 }),
    async () => ++renewals > 0,
  )
  await inbox.updateUnreadCount()
  expect([http.paths.length, renewals]).toEqual([2, 1])
})

test.each([
  ['one', (inbox: SystemNotificationProvider) => inbox.markAsRead('5')],
  ['all', (inbox: SystemNotificationProvider) => inbox.markAllAsRead()],
])('what is read while the list is on its way stays read: %s', async (_, read) => {
  let isRead = false
  const { inbox, http } = openInbox((path) => {
    if (path === '/unread-count') return success({ unread_count: isRead ? 0 : 1 })
    isRead ||= path !== ''
    return success({ success: true, records: [{ id: 5, is_read: isRead }], page: { isHaveNext: false } })
  })
  await inbox.refresh()
  duringNext(http, 'request', () => read(inbox))
  await inbox.refresh()
  expect(inbox.state).toMatchObject({ unreadCount: 0, notifications: [{ id: '5', is_read: true }] })
})
