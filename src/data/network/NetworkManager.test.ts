/*
 * Drives a `NetworkManager` with a fake device, clock, video site and hosts, and checks what it
 * restarts and when. Everything it sets off writes a word into `events`, so the tests compare
 * order as well as content. `change` plays the phone's network, `latencyMs` the speed of the video
 * site and `answer.ms` that of the other hosts. Nothing happens between two calls of
 * `clock.advance`, except what starts at once.
 */
import { beforeEach, expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import type { NetworkKind } from '#/platform/Device'
import { FakeHosts } from './Hosts'
import { NetworkManager } from './NetworkManager'
import { YouTubeReachabilityService } from './YouTubeReachabilityService'

/** How long the video site takes to answer. */
let latencyMs: number
beforeEach(() => {
  latencyMs = 100
})

function start() {
  const clock = new FakeClock()
  /** How long our own server takes. */
  const answer = { ms: 100 }
  const events: string[] = []
  const listeners = new Set<(network: NetworkKind) => void>()
  const device = {
    network: 'wifi' as NetworkKind,
    onNetwork(listener: (network: NetworkKind) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  const change = (network: NetworkKind) => {
    // Set before the listeners are told, and also when there are none: the manager reads it when
    // the app comes back.
    device.network = network
    for (const listener of listeners) listener(network)
  }
  const youTube = new YouTubeReachabilityService(clock, '', async (_, { signal }) => {
    events.push('video site')
    // Ends early when the service aborts, as a real `fetch` would; otherwise its time-outs would
    // have no effect.
    await Promise.race([
      clock.wait(latencyMs),
      new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
    ])
    return Response.error()
  })
  const hosts = new FakeHosts(clock, () => clock.wait(answer.ms))
  const manager = new NetworkManager(
    device,
    clock,
    { reconnectOnNetworkChange: () => events.push('socket') },
    youTube,
    { checkAndUpdate: async () => void events.push('host') },
    hosts,
  )
  manager.onNetwork((network) => events.push(network))
  return { manager, clock, change, device, events, youTube, hosts, answer }
}

/**
 * What `init` sets off. The first video request and the host check start in the same turn, the
 * further video requests only later.
 */
const checks = ['video site', 'host', 'video site', 'video site']

test('starts everything anew once a change has settled', async () => {
  const { manager, clock, change, events } = start()
  manager.init()
  // Must add nothing: a second start would double the checks below.
  manager.init()
  await clock.advance(1000)
  expect(events.splice(0)).toEqual(checks)

  change('mobile')
  await clock.advance(900)
  // Back to the known network before the 1000 ms are over: the timer starts again, finds no
  // difference and does nothing.
  change('wifi')
  await clock.advance(2000)
  expect(events).toEqual([])

  change('none')
  await clock.advance(500)
  // Each change restarts the wait, so `mobile` settles 1000 ms after this line, and `none` is
  // never told.
  change('mobile')
  await clock.advance(999)
  expect(events).toEqual([])
  await clock.advance(1)
  expect(events.splice(0)).toEqual(['socket', 'video site', 'host', 'mobile'])

  await clock.advance(1000)
  events.length = 0
  change('none')
  await clock.advance(1000)
  // Without a network nothing is reset or checked, but listeners learn of the loss.
  expect(events).toEqual(['none'])
})

test('learns of a change in the background when the app comes back', async () => {
  const { manager, clock, change, events } = start()
  manager.init()
  await clock.advance(1000)
  events.length = 0
  for (const [network, expected] of [
    ['wifi', undefined],
    ['mobile', 'socket'],
  ] as const) {
    manager.handleAppLifecycleState('hidden')
    // Still suspended, so this second state changes nothing.
    manager.handleAppLifecycleState('paused')
    change(network)
    await clock.advance(60_000)
    expect(events).toEqual([])
    manager.handleAppLifecycleState('resumed')
    await clock.advance(1000)
    // The same network on return sets nothing off; another one starts with the socket.
    expect(events[0]).toBe(expected)
  }
})

test('a network that was silent and answers again is as good as a new one', async () => {
  const { manager, clock, events, hosts, answer } = start()
  manager.init()
  answer.ms = Number.POSITIVE_INFINITY
  // A request that gets no answer, so the host is found silent after 5000 ms.
  hosts.of('https://api.example.com').await(() => events.push('silence'))
  await clock.advance(60_000)
  expect(events.splice(0)).toEqual([...checks, 'silence'])
  manager.handleAppLifecycleState('paused')
  answer.ms = 100
  // The host is asked again at 62,500 and answers at 62,600, while the app is in the background:
  // the return is only remembered.
  await clock.advance(6100)
  expect(events).toEqual([])
  manager.handleAppLifecycleState('resumed')
  await clock.advance(1000)
  // The kind of network is `wifi` as before, yet everything restarts and listeners are told.
  expect(events.slice(0, 4)).toEqual(['socket', 'video site', 'host', 'wifi'])
})

test('a video site that cannot be reached is left alone until the network changes', async () => {
  latencyMs = 60_000
  const { manager, clock, change, youTube, events } = start()
  manager.init()
  await clock.advance(7999)
  expect(youTube.isPermanentlyDegraded()).toBe(false)
  await clock.advance(1)
  expect(youTube.isPermanentlyDegraded()).toBe(true)
  events.length = 0
  // While degraded, the service answers without sending a request.
  expect(await youTube.quickCheck()).toMatchObject({ isReachable: false, latencyMs: -1 })
  expect(events).toEqual([])

  latencyMs = 100
  change('mobile')
  await clock.advance(1000)
  expect(youTube.isPermanentlyDegraded()).toBe(false)
  await clock.advance(300)
  expect(youTube.getCachedResult()).toMatchObject({ isReachable: true, latencyMs: 100 })
})

test('what was measured in the old network says nothing of the new one', async () => {
  latencyMs = 60_000
  const { manager, clock, change, youTube } = start()
  manager.init()
  await clock.advance(5000)
  latencyMs = 100
  change('mobile')
  // The change settles at 6000 and starts a new check. The old one fails at 8000, when the count
  // of changes has moved on, so its result must not mark the site as degraded.
  await clock.advance(4000) // the first check ends only now
  expect(youTube.isPermanentlyDegraded()).toBe(false)
  expect(youTube.getCachedResult()).toMatchObject({ isReachable: true })
})
