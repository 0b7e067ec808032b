/*
 * Checks how samples become a verdict, and how long a verdict or the degraded state holds, with a
 * fake clock and a list of prepared answers. Each request takes the next entry, so what is left in
 * the list shows how often the site was asked.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { YouTubeReachabilityService } from './YouTubeReachabilityService'

/** @param latencies of the answers in turn; a failure where there is a text. */
function start(...latencies: (number | string)[]) {
  const clock = new FakeClock()
  const service = new YouTubeReachabilityService(clock, '', async () => {
    const latency = latencies.shift() ?? 'asked too often'
    if (typeof latency === 'string') throw latency
    await clock.wait(latency)
    // Even an error response counts as reachable, since only the time until an answer came is
    // used.
    return Response.error()
  })
  return { service, clock, latencies }
}

test.each([
  ['the best of three samples', [400, 'lost', 300], { isReachable: true, latencyMs: 300 }],
  ['the last failure', ['a', 'b', 'c'], { isReachable: false, latencyMs: -1, errorMessage: 'c' }],
])('the full check gives %s', async (_, latencies, expected) => {
  const { service, clock } = start(...latencies)
  const checks = [service.checkReachability(), service.checkReachability()]
  await clock.advance(1000)
  for (const check of checks) expect(await check).toMatchObject(expected)
})

test('a verdict holds for five minutes', async () => {
  const { service, clock, latencies } = start(1, 1, 1, 2)
  void service.checkReachability()
  // Three samples of 1 ms end at 3 ms, so the verdict is exactly 300,000 ms old here and still
  // counts.
  await clock.advance(300_003)
  expect(await service.quickCheck()).toMatchObject({ latencyMs: 1 })
  await clock.advance(1)
  const check = service.quickCheck()
  await clock.advance(2)
  expect(await check).toMatchObject({ latencyMs: 2 })
  expect(latencies).toEqual([])
})

test('the quick check asks again ten minutes after the site was given up', async () => {
  const { service, clock } = start(7)
  service.markPermanentlyDegraded()
  // Exactly ten minutes still count as given up; one more millisecond ends it.
  await clock.advance(600_000)
  expect(await service.quickCheck()).toMatchObject({ isReachable: false })
  await clock.advance(1)
  const check = service.quickCheck()
  await clock.advance(7)
  expect(await check).toMatchObject({ isReachable: true, latencyMs: 7 })
})
