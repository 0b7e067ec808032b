import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { Sheets } from '#/ui/sheet'
import { renderStack } from '#/ui/testing/renderStack'
import { ThirdPartyLibrariesPage } from './ThirdPartyLibrariesPage'

test('a list that could not be read says so and can be tried again', async () => {
  vi.spyOn(window, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const { navigator, services } = await renderStack(null)
  services.add(Sheets, () => new Sheets(navigator))
  navigator.open({ content: <ThirdPartyLibrariesPage /> })
  await page.getByRole('alert').getByRole('button', { name: 'Retry' }).click()
  await expect.element(page.getByRole('button', { name: /^WordNet/ })).toBeVisible()
})
