// The part of the service worker that reminds while the app is closed. The page leaves its reminders in a cache, since a
// service worker can't read preferences.
const dayMs = 24 * 60 * 60 * 1000

addEventListener('periodicsync', (event) => {
  if (event.tag === 'reminders') event.waitUntil(remind())
})

addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openApp(event.notification.data?.link))
})

async function remind() {
  const cache = await caches.open('reminders')
  for (const request of await cache.keys()) {
    const reminder = await (await cache.match(request)).json()
    if (Date.now() < reminder.due) continue
    const due = reminder.due + Math.ceil((Date.now() - reminder.due) / dayMs) * dayMs
    await cache.put(request, Response.json({ ...reminder, due }))
    const { id: tag, title, text: body, link } = reminder
    await registration.showNotification(title, { tag, body, data: { link } })
  }
}

async function openApp(link) {
  const [page] = await clients.matchAll({ type: 'window' })
  if (!page) return clients.openWindow(link ? `/?link=${encodeURIComponent(link)}` : '/')
  if (link) page.postMessage({ link })
  return page.focus()
}
