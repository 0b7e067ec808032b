import { expect, test } from 'vitest'
import { FakeClock } from '#/base/Clock'
import { FakeHttp } from '#/data/http/FakeHttp'
import { FakePreferences } from '#/platform/Preferences'
import { EmailOfferParams } from './EmailOfferParams'
import { EmailOfferService } from './EmailOfferService'

const dayMs = 24 * 60 * 60 * 1000

function setUp() {
  const answer = { code: 200 }
  const clock = new FakeClock()
  const http = new FakeHttp(() => ({ ...answer }))
  const service = new EmailOfferService(http, new FakePreferences(), clock, ['tavrino.test'])
  const reports = () => http.requests.map(({ options }) => options.json as EmailOfferParams)
  return { clock, service, reports, answer }
}

test.each([
  ['https://tavrino.test/?utm_source=mail&kol_code=a#?kol_code=b', { source: 'mail', kolCode: 'b' }],
  ['https://tavrino.test/?gclid=1', { clickId: '1', clickIdType: 'gclid' }],
  ['tavrino://article?shareid=1&click_id=2&ref=%20', { clickId: '2' }],
])('%s tells of its way %j', (link, expected) => {
  expect(EmailOfferParams.fromUri(new URL(link))).toEqual(expected)
})

test('who came by which link is reported once, however often it is opened', async () => {
  const { service, reports, answer } = setUp()
  expect(await service.reportCachedAttribution()).toBe(false)
  service.captureUri('https://elsewhere.test/?ref=EVIL')
  service.captureUri('https://tavrino.test/?ref=ABC')
  answer.code = 503
  expect(await service.reportCachedAttribution()).toBe(false)
  answer.code = 200
  service.captureUri('https://tavrino.test/?ref=ABC')
  expect(await Promise.all([service.reportCachedAttribution(), service.reportCachedAttribution()])).toEqual([
    true,
    true,
  ])
  const [failed, sent] = reports()
  expect(reports()).toHaveLength(2)
  expect(sent).toEqual(failed)
  expect(sent).toMatchObject({ inviteCode: 'ABC', source: 'referral', evidenceType: 'deep_link' })
})

test.each([
  ['utm_campaign=spring&utm_source=mail', 29, 1],
  ['utm_source=mail', 31, 0],
])('a way told as %s is known for %i days: %i reports', async (query, days, count) => {
  const { clock, service, reports } = setUp()
  service.captureUri(`https://tavrino.test/?${query}`)
  await clock.advance(days * dayMs)
  await service.reportCachedAttribution()
  expect(reports()).toHaveLength(count)
})
