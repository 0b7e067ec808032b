/*
 * Tests one address against a fake server and a fake clock, compares the whole report, and checks
 * which headers went out to the API and which to the host of files.
 */
import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { DomainTester, describeDomainTest } from './DomainTester'
import { domainConfigs } from './domains'

test('tells what an address answered, and tells only the API which phone asks', async () => {
  const clock = new FakeClock()
  const sent: unknown[] = []
  const [domain] = domainConfigs({ TAVRINO_DOMAIN: 'localhost:4000', TAVRINO_ALTERNATIVE_DOMAIN: '' })
  const tester = new DomainTester(
    [domain].filter((one) => one !== undefined),
    { settable: { 'Device-Id': 'd' } },
    clock,
    async (url, init) => {
      sent.push([url, init.headers])
      await clock.wait(120)
      return new Response('12345', { status: 404, headers: { server: 'S', 'content-type': 'text/plain' } })
    },
  )
  // Not awaited yet: the answer comes only once the clock has moved by 120 ms, which is also the
  // time reported.
  const ping = tester.testUrl('http://api.localhost:4000/api/ping')
  await clock.advance(120)
  expect(describeDomainTest(await ping)).toBe(`Domain Test Result:
  Domain: http://api.localhost:4000/api/ping
  Response Time: 120ms
  Available: false
  Status Code: 404
  Content Length: 5
  Server Info: S
  Client IP: N/A
  Content Type: text/plain
  Last Modified: N/A
  ETag: N/A
  Error: None
`)
  // Nobody waits for this answer: `testUrl` calls `send` before its first `await`, so the request
  // is already noted.
  void tester.testUrl(domain?.audioCdnUrl ?? '')
  expect(sent).toEqual([
    ['http://api.localhost:4000/api/ping', { 'Device-Id': 'd' }],
    ['http://assets.localhost:4000/Learn/sample/audio-female.mp3', {}],
  ])
})
