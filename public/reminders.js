// The part of the service worker that reminds while the app is closed. The page leaves its reminders in a cache, since a
// service worker can't read preferences.
const hourMs = 60 * 60 * 1000

/** As in `src/platform/Reminders.ts`: browsers wake the app when they like, also at three in the morning. */
const isTimely = (due, now) => now - due < 3 * hourMs && new Date(due).getDate() === new Date(now).getDate()

/** Likewise: a day with a clock change isn't 24 hours long. */
function nextDailyTime(fromMs, { hour, minute }) {
  const next = new Date(fromMs)
  next.setHours(hour, minute, 0, 0)
  if (next.getTime() < fromMs) next.setDate(next.getDate() + 1)
  return next.getTime()
}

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
    const now = Date.now()
    if (now < reminder.due) continue
    await cache.put(request, Response.json({ ...reminder, due: nextDailyTime(now, reminder) }))
    if (!isTimely(reminder.due, now)) continue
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
