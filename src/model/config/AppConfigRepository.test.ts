import { expect, test } from 'vitest'
import { FakeHttp } from '#/data/http/FakeHttp'
import type { ResultData } from '#/data/http/ResultData'
import { AppConfigRepository } from './AppConfigRepository'

const own = JSON.stringify({ code: 200, result: { privacyPolicyUrl: 'of the app' } })
const start = (answer: ResultData) =>
  new AppConfigRepository(new FakeHttp(() => answer), { domain: '', origin: 'https://app.test' }, async () => own)

test('the configuration comes from the API, else from the app, unless there was one before', async () => {
  const answering = start({ code: 200, result: { privacyPolicyUrl: 'of the API' } })
  expect((await answering.getAppConfigInfo())?.privacyPolicyUrl).toBe('of the API')
  expect((await start({ code: -1 }).getAppConfigInfo())?.privacyPolicyUrl).toBe('of the app')
  expect(await start({ code: -1 }).getAppConfigInfo({ hasEarlier: true })).toBeUndefined()
})
