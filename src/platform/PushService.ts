import { toBase64 } from '#/base/encoding'
import type { Off } from '#/base/Store'

/** What a browser lets the app do while it is closed: show messages that its maker's service brings. */
export abstract class PushService {
  /** "missing": there is no such service here. "default": the learner hasn't been asked. */
  abstract readonly permission: NotificationPermission | 'missing'
  abstract requestPermission(): Promise<boolean>
  /** How this browser is reached. Fails when its service can't be. */
  abstract subscribe(publicKey: string): Promise<PushSubscriptionJSON>
  /** Removes the messages that the system shows, and nothing else: reminders stay. */
  abstract clearShown(): Promise<void>
  /** Links of messages that the learner taps while the app is open. */
  abstract onLink(listener: (link: string) => void): Off
}

const toBase64Url = (bytes: Uint8Array) => toBase64(bytes).replaceAll('+', '-').replaceAll('/', '_').replaceAll('=', '')

/** As the service worker names its notices (`public/messages.js`). */
const tagStart = 'message-'

export class BrowserPushService extends PushService {
  get permission() {
    return 'PushManager' in globalThis && 'Notification' in globalThis ? Notification.permission : 'missing'
  }

  async requestPermission() {
    return this.permission !== 'missing' && (await Notification.requestPermission()) === 'granted'
  }

  async subscribe(publicKey: string) {
    const registration = await navigator.serviceWorker?.getRegistration()
    if (!registration) throw new Error('There is no service worker')
    const options = { userVisibleOnly: true, applicationServerKey: publicKey }
    const known = await registration.pushManager.getSubscription()
    const knownKey = known?.options.applicationServerKey
    if (known && knownKey && toBase64Url(new Uint8Array(knownKey)) === publicKey.replaceAll('=', ''))
      return known.toJSON()
    await known?.unsubscribe() // the server has got another key, and no message would come
    return (await registration.pushManager.subscribe(options)).toJSON()
  }

  async clearShown() {
    const registration = await navigator.serviceWorker?.getRegistration()
    for (const notice of (await registration?.getNotifications()) ?? [])
      if (notice.tag.startsWith(tagStart)) notice.close()
  }

  onLink(listener: (link: string) => void): Off {
    const hear = ({ data }: MessageEvent) => typeof data?.link === 'string' && listener(data.link)
    navigator.serviceWorker?.addEventListener('message', hear)
    return () => navigator.serviceWorker?.removeEventListener('message', hear)
  }
}
