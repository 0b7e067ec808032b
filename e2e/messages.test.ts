/*
 * Follows a message from the backend to the reader, first with the app open on two pages at once,
 * then as a push to the service worker. In the second test the worker's functions for showing a
 * notification and opening a window are replaced by ones that store their arguments on the
 * worker's global scope. The test reads them from there and opens the stored address itself, so
 * they must be replaced before the push is delivered.
 */
import { checkAccessibility, expect, test } from './fixture'

test('a message arrives while the app is open, and is read on every phone', async ({ page, secondPage, backend }) => {
  await page.goto('/home/mine')
  // Matches by the start of the name, so the same locator holds for "Messages" and "Messages, 1
  // unread". The visible text is the number alone, or nothing when all is read.
  const messages = page.getByRole('button', { name: /^Messages/ })
  await expect(messages).toHaveText('')
  // The inbox listens as soon as the app has nothing more urgent to do.
  await expect.poll(() => backend.received('/bff/api/v1/notifications/unread-count').length).toBeGreaterThan(2)
  await backend.sendMessage({ title: 'New voices', content: 'Choose one in the settings.' })
  await expect(messages).toHaveText('1')
  await checkAccessibility(page)
  await secondPage.goto(`${backend.url}/home/mine`)
  await expect(secondPage.getByRole('button', { name: 'Messages, 1 unread' })).toBeVisible()

  await messages.click()
  const row = page.getByRole('button', { name: 'New voices' })
  await expect(row.getByRole('img', { name: 'Unread' })).toBeVisible()
  await checkAccessibility(page)
  await row.click()
  await expect(page.getByRole('heading', { name: 'Message Detail' })).toBeVisible()
  await expect(page.getByRole('article')).toContainText('Choose one in the settings.')
  await checkAccessibility(page)
  await page.goBack()
  // The row must be there first, because an absent row would also count as having no unread mark.
  await expect(row).toBeVisible()
  await expect(row.getByRole('img', { name: 'Unread' })).toBeHidden()
  await page.goBack()
  await expect(messages).toHaveText('')
  await secondPage.reload()
  // With `exact`, a name such as "Messages, 1 unread" doesn't match, so this proves that the
  // reading on the first page reached the second.
  await expect(secondPage.getByRole('button', { name: 'Messages', exact: true })).toBeVisible()
})

test.describe('of an installed app', () => {
  test.use({ serviceWorkers: 'allow' })

  test('a message that is pushed while the app is closed opens by a tap', async ({ page, context, backend }) => {
    const { userId } = await backend.seed()
    await page.goto('/')
    // The worker must be active before it is looked up and changed below.
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}))
    const [worker] = context.serviceWorkers()
    await worker?.evaluate(() => {
      const { registration, clients } = self as unknown as ServiceWorkerGlobal
      registration.showNotification = async (title, options) => Object.assign(self, { shown: { title, ...options } })
      clients.openWindow = async (address) => Object.assign(self, { opened: address }) // only a real tap may
    })
    // Gives undefined until the worker has stored the value, so callers poll it.
    const find = (name: 'shown' | 'opened') =>
      worker?.evaluate((name) => (self as unknown as ServiceWorkerGlobal)[name], name)

    const devtools = await context.newCDPSession(page)
    // The listener is attached before `ServiceWorker.enable`, which triggers the report of
    // existing registrations. Later reports change nothing, as a promise settles once.
    const registrationId = new Promise<string>((found) =>
      devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [first] }) =>
        found(first?.registrationId ?? ''),
      ),
    )
    await devtools.send('ServiceWorker.enable')
    await backend.sendMessage({ title: 'New voices', content: 'Choose one in the settings.', user_id: userId })
    await page.getByRole('button', { name: 'Mine' }).click()
    const answer = page.waitForResponse('**/bff/api/v1/notifications?*')
    await page.getByRole('button', { name: /^Messages/ }).click()
    const [{ id, title, content }] = (await (await answer).json()).result.records
    const message = { id, title, body: content, link: `tavrino://notifications/${id}` }
    await devtools.send('ServiceWorker.deliverPushMessage', {
      origin: backend.url,
      registrationId: await registrationId,
      data: JSON.stringify(message),
    })
    await expect.poll(() => find('shown')).toMatchObject({ title: 'New voices', body: content })

    // Leaves the app, so that the tap finds no open page of it and a new window is needed.
    await page.goto('about:blank')
    await worker?.evaluate(() => {
      const { shown } = self as unknown as ServiceWorkerGlobal
      const notification = { ...shown, close() {} }
      // A plain event is given the members of a notification click by hand. Its `waitUntil` does
      // nothing, so the end of the handler's work can't be awaited here and the opened address is
      // polled.
      self.dispatchEvent(Object.assign(new Event('notificationclick'), { notification, waitUntil() {} }))
    })
    await expect.poll(() => find('opened')).toBeTruthy()
    await page.goto(String(await find('opened')))
    await expect(page.getByRole('article')).toContainText('Choose one in the settings.')
    await expect.poll(() => backend.received(`/bff/api/v1/notifications/${id}/read`)).toHaveLength(1)
  })
})

/**
 * Describes just what the tests touch in the worker. `shown` and `opened` are no part of the
 * platform; the replaced functions above put them there.
 */
interface ServiceWorkerGlobal {
  readonly registration: {
    showNotification(title: string, options: object): Promise<unknown>
  }
  readonly clients: { openWindow(address: string): Promise<unknown> }
  readonly shown: object
  readonly opened: string
}
