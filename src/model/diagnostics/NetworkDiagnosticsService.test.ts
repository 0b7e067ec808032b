import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { domainConfigs } from '#/data/network/domains'
import type { SmartHost } from '#/data/network/SmartHost'
import { NetworkDiagnosticsService } from './NetworkDiagnosticsService'

const domains = domainConfigs({ TAVRINO_DOMAIN: 'slow.test', TAVRINO_ALTERNATIVE_DOMAIN: 'fast.CN' })

/** What answers, by a part of its address, takes so long; all else fails at once. */
function open(answering: Readonly<Record<string, number>>) {
  const clock = new FakeClock()
  const chosen: SmartHost[] = []
  const testUrl = async (url: string) => {
    const responseTime = Object.entries(answering).find(([part]) => url.includes(part))?.[1]
    if (responseTime) await clock.wait(responseTime)
    return { domain: url, responseTime: responseTime ?? 1, isAvailable: responseTime !== undefined }
  }
  const service = new NetworkDiagnosticsService(
    { domains, testUrl },
    async (host) => void chosen.push(host),
    clock,
    (text, ...values) => [text, ...values].join(' '),
  )
  return { service, clock, chosen }
}

test.each([
  ['the fastest', { 'slow.test': 300, 'fast.CN': 100 }, [{ host: 'fast.CN', country: 'CN' }]],
  ['the only one that answers', { 'slow.test': 300 }, [{ host: 'slow.test', country: 'US' }]],
  ['the first of equals', { 'slow.test': 100, 'fast.CN': 100 }, [{ host: 'slow.test', country: 'US' }]],
  ['none when only files answer', { 'assets.': 100 }, []],
])('the app moves to %s', async (_, answering, expected) => {
  const { service, clock, chosen } = open(answering)
  service.subscribe(() => {})
  const run = service.run()
  await clock.advance(10_000)
  await run
  expect(chosen).toEqual(expected)
  expect(service.state.report.match(/-- Testing Results:/g)).toHaveLength(2)
})

test('a run whose page is left changes nothing', async () => {
  const { service, clock, chosen } = open({ 'slow.test': 300 })
  const leave = service.subscribe(() => {})
  const run = service.run()
  leave()
  await clock.advance(10_000)
  await run
  expect(chosen).toEqual([])
})
