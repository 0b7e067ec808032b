/*
 * Runs the push service against a fake push manager that always reports the same earlier
 * subscription, and logs calls to show when it is replaced.
 */
import { expect, test, vi } from 'vitest'
import { BrowserPushService } from './PushService'

test('a browser that knows an earlier key of the server gets a new subscription, and else keeps its own', async () => {
  const calls: string[] = []
  const make = (key: string) => ({
    options: { applicationServerKey: Uint8Array.from(atob(key), (sign) => sign.charCodeAt(0)).buffer },
    toJSON: () => ({ endpoint: key }),
    // `push` returns the new length, so this logs the call and answers true, as a browser does.
    unsubscribe: async () => calls.push('unsubscribe') > 0,
  })
  const pushManager = {
    getSubscription: async () => make('+/+/AQ=='),
    async subscribe({ applicationServerKey }: { applicationServerKey: string }) {
      calls.push(`subscribe ${applicationServerKey}`)
      return make('AAAA')
    },
  }
  vi.spyOn(navigator.serviceWorker, 'getRegistration').mockResolvedValue({ pushManager } as never)
  const service = new BrowserPushService()
  // The service rewrites '+/+/AQ==' as '-_-_AQ' before comparing, so equal keys match across both
  // spellings.
  expect(await service.subscribe('-_-_AQ')).toEqual({ endpoint: '+/+/AQ==' })
  expect(await service.subscribe('AAAA')).toEqual({ endpoint: 'AAAA' })
  expect(calls).toEqual(['unsubscribe', 'subscribe AAAA'])
})
