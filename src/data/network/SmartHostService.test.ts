/*
 * Runs the service against a fake clock and a fake network in which each domain answers its ping
 * after a set delay. `start` connects a DomainTester to those answers and records the addresses
 * asked and the hosts chosen. A test begins a check without awaiting it, advances the clock so
 * that the pings can end, and then looks at the records. It may also change `answers` between
 * checks.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { DomainTester } from './DomainTester'
import { domainConfigs } from './domains'
import type { SmartHost } from './SmartHost'
import { SmartHostService } from './SmartHostService'

const domains = domainConfigs({ TAVRINO_DOMAIN: 'one.com', TAVRINO_ALTERNATIVE_DOMAIN: 'two.CN' })

/** How a domain answers its ping: after so many milliseconds, with a status; 0 refuses the connection. */
type Ping = readonly [delayMs: number, status: number]

/**
 * Without `current` the app has no host until one is chosen; from then on the last chosen one
 * counts as in use. `offered` narrows what the service may choose from, while the tester is given
 * both domains.
 */
function start(one: Ping, two: Ping, current?: string, offered = domains) {
  const clock = new FakeClock()
  const answers = { 'https://api.one.com/api/ping': one, 'https://api.two.CN/api/ping': two }
  const asked: string[] = []
  const send = async (url: string, { signal }: RequestInit) => {
    asked.push(url)
    const [delayMs, status] = answers[url as keyof typeof answers]
    // The abort has to end the wait, or a ping of 60 seconds would hold the check up for that
    // long.
    await Promise.race([
      clock.wait(delayMs),
      new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
    ])
    if (status === 0) throw new TypeError('refused')
    return new Response('pong', { status })
  }
  const tester = new DomainTester(domains, { settable: {} }, clock, send)
  const chosen: SmartHost[] = []
  const service = new SmartHostService(
    offered,
    tester,
    clock,
    () => chosen.at(-1)?.host ?? current,
    async (host) => void chosen.push(host),
  )
  return { service, clock, chosen, asked, answers }
}

test.each<[string, Ping, Ping, SmartHost[]]>([
  ['the faster one', [300, 200], [100, 200], [{ host: 'two.CN', country: 'CN' }]],
  ['the first of two equal ones', [100, 200], [100, 200], [{ host: 'one.com', country: 'US' }]],
  ['none that refuses at once', [300, 200], [0, 0], [{ host: 'one.com', country: 'US' }]],
  ['none that answers with an error', [10, 500], [300, 200], [{ host: 'two.CN', country: 'CN' }]],
  ['none that only says that there is nothing', [10, 204], [300, 200], [{ host: 'two.CN', country: 'CN' }]],
  ['none that never answers', [60_000, 200], [4000, 200], [{ host: 'two.CN', country: 'CN' }]],
  ['none at all when all fail', [0, 0], [0, 0], []],
])('chooses %s', async (_, one, two, expected) => {
  const { service, clock, chosen } = start(one, two)
  void service.checkAndUpdate()
  // The domains are asked one after the other, so the 60-second ping must be given up within 6
  // seconds for the 4-second one to fit in here.
  await clock.advance(10_000)
  expect(chosen).toEqual(expected)
})

test('keeps the domain in use when it is the fastest', async () => {
  const { service, clock, chosen, asked } = start([10, 200], [100, 200], 'one.com')
  void service.checkAndUpdate()
  void service.checkAndUpdate()
  await clock.advance(1000)
  // One ping per domain: the second call came while the first was still measuring.
  expect(asked).toHaveLength(2)
  expect(chosen).toEqual([])
})

test('leaves a domain that is no longer offered, also for the only one', async () => {
  // A single domain has to be measured too, since the host in use may be another.
  const { service, clock, chosen } = start([10, 200], [10, 200], 'gone.com', domains.slice(0, 1))
  void service.checkAndUpdate()
  await clock.advance(10)
  expect(chosen).toEqual([{ host: 'one.com', country: 'US' }])
})

test('measures once in 30 seconds, and after each failure waits twice as long', async () => {
  const { service, clock, asked, answers } = start([0, 200], [0, 200])
  /** Tries every second and gives the times at which it really measured. */
  const measured = async (seconds: number) => {
    const times: number[] = []
    for (let second = 0; second < seconds; second++) {
      const before = asked.length
      void service.checkAndUpdate()
      await clock.advance(0)
      if (asked.length > before) times.push(second)
      await clock.advance(1000)
    }
    return times
  }
  expect(await measured(60)).toEqual([0, 30])
  answers['https://api.one.com/api/ping'] = answers['https://api.two.CN/api/ping'] = [0, 0]
  // The pauses are 30, 60, 120 and 240 seconds, then 300 each: 0 + 30 = 30, 30 + 60 = 90, up to
  // 1050 + 300 = 1350.
  expect(await measured(1500)).toEqual([0, 30, 90, 210, 450, 750, 1050, 1350])
  answers['https://api.one.com/api/ping'] = [0, 200]
  // The failure at 1350 paused until 1650, which is second 150 of this round. One answering domain
  // is a success, so the next check comes after the usual 30 seconds.
  expect(await measured(200)).toEqual([150, 180])
})

test('there is nothing to choose where all services lie on one origin', async () => {
  expect(domainConfigs({ TAVRINO_DOMAIN: '', TAVRINO_ALTERNATIVE_DOMAIN: 'two.CN' })).toEqual([])
})
