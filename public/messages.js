// The part of the service worker that shows messages while the app is closed. The app knows them by their tags
// (`src/platform/PushService.ts`).
addEventListener('push', (event) => {
  const { id, title, body, link } = event.data.json()
  event.waitUntil(registration.showNotification(title, { tag: `message-${id}`, body, data: { link } }))
})
