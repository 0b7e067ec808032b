import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import { PushTokens } from './PushTokens'

test('a push service that is out of reach is asked six times, with longer and longer pauses', async () => {
  const clock = new FakeClock()
  const asked: number[] = []
  const changes: unknown[] = []
  let isReached = false
  const push = {
    permission: 'granted',
    requestPermission: async () => true,
    async subscribe() {
      asked.push(clock.ticks() / 1000)
      if (!isReached) throw new Error('unreachable')
      return { endpoint: 'https://push.test' }
    },
  } as const
  const http = new FakeHttp(() => ({ code: 200, result: { publicKey: 'k', token: 't' } }))
  const learner = { state: { id: '1', supabaseUserId: 'a', owner: '' }, subscribe: () => () => {} }
  const tokens = new PushTokens(push, http, { change: async (change) => changes.push(change) > 0 }, learner, clock)
  tokens.start()
  await clock.advance(100_000)
  expect(asked).toEqual([0, 1, 3, 7, 15, 31])
  isReached = true
  await tokens.allow()
  await clock.advance(0)
  expect(changes).toEqual([{ pushTagId: 't' }])
})
