/*
 * Shows that LocalCrashClient holds back an exception only when it equals the one reported just
 * before it.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import { LocalCrashClient } from './LocalCrashClient'

test('an error that comes again and again is reported once', async () => {
  const http = new FakeHttp(() => ({ code: 200 }))
  const client = new LocalCrashClient(http, new FakeClock())
  const [first, second] = [new TypeError('first'), new TypeError('second')]
  // Five captures leave three requests: the repeats of `first` are held back until `second` has
  // come between.
  for (const error of [first, first, first, second, first]) await client.captureException(error)
  const reports = http.requests.map(({ options }) => options.json)
  expect(reports).toMatchObject(
    ['first', 'second', 'first'].map((value) => ({ exception: { values: [{ type: 'TypeError', value }] } })),
  )
})
