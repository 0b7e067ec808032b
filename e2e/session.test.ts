import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

const hasAccount = (page: Page) =>
  page.evaluate(() => Boolean(JSON.parse(localStorage.getItem('profile') ?? '{}').user?.id))

test('an expired session is said once and gives way to a new one of the device', async ({ page, backend }) => {
  await page.goto('/')
  await expect.poll(() => hasAccount(page)).toBe(true)
  backend.behave('/v1/app/recordAppStatus', { code: 401, times: 1 })
  backend.behave('/v5/app/config', { code: 401, times: 1 })
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))) // the learner returns
  await expect(page.getByText('Your session has expired. Please log in again.')).toBeVisible()
  await expect.poll(() => hasAccount(page)).toBe(true)
  expect(backend.received('/v1/user/deviceLogin')).toHaveLength(2)
})

test('a device that got no account at its first start gets it with the next network', async ({ page, backend }) => {
  const repair = backend.behave('/v1/user/deviceLogin', { status: 503 })
  await page.goto('/')
  await expect.poll(() => backend.received('/v1/user/deviceLogin')).toHaveLength(1)
  repair()
  await page.context().setOffline(true)
  await page.waitForTimeout(1200) // until the change has settled
  await page.context().setOffline(false)
  await expect.poll(() => hasAccount(page)).toBe(true)
})
