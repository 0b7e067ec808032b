/*
 * Runs the network check against two domains that lead to the same backend and looks at which one
 * the app stores. The three runs share their state: first only the other domain answers, then only
 * the usual one, then neither, so their order matters.
 */
import { changeSettings } from './changeSettings'
import { checkAccessibility, expect, openAsDeveloper, test } from './fixture'

test('"Check Network" has the app use the fastest domain that answers, and the same as before without one', async ({
  page,
  context,
  backend,
}) => {
  const { host } = new URL(backend.url)
  const [usual, other] = [host, `other.${host}`]
  await changeSettings(context, { TAVRINO_DOMAIN: usual, TAVRINO_ALTERNATIVE_DOMAIN: other })
  const present = () => page.evaluate(() => JSON.parse(localStorage.profile).smartHost?.host)
  const run = page.getByRole('button', { name: 'Run Diagnostics' })
  // The rule is matched by host name without its port, hence the port is cut off. It returns a
  // function that makes the domain answer again.
  const fail = (domain: string) =>
    backend.behave('/api/ping', { host: `api.${domain.replace(/:\d+$/, '')}`, breakAfter: 0 })

  const repair = fail(usual)
  await openAsDeveloper(page, '/about')
  await page.getByRole('button', { name: 'Check Network' }).click()
  await expect(page.getByText('Click the button to start diagnostics')).toBeVisible()
  await run.click()
  await expect(page.getByRole('heading', { name: `Fastest Domain: ${other}` })).toBeVisible()
  await expect(page.getByText(`-- Testing Results: ${usual} --`)).toBeVisible()
  await expect.poll(present).toBe(other)
  await checkAccessibility(page)

  repair()
  fail(other)
  await run.click()
  await expect(page.getByRole('heading', { name: `Fastest Domain: ${usual}` })).toBeVisible()
  await expect.poll(present).toBe(usual)
  fail(usual)
  await run.click()
  // Results of the last run look alike, so the button going off and on again is what tells that
  // this run has finished.
  await expect(run).toBeDisabled()
  await expect(run).toBeEnabled()
  await expect(page.getByText(`-- Testing Results: ${usual} --`)).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Fastest Domain' })).toHaveCount(0)
  // With no domain answering, the choice of the run before is kept.
  expect(await present()).toBe(usual)
})
