import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FakeClock } from '#/base/Clock'
import { ServicesContext } from '#/base/react'
import { Services } from '#/base/Services'
import { EventThrottler } from '#/base/timing/EventThrottler'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { Device } from '#/platform/Device'
import { SearchView } from './SearchView'

function List({ onSearch }: { onSearch: (text: string) => Promise<void> }) {
  const [text, setText] = useState('')
  return <SearchView value={text} onChange={setText} onSearch={onSearch} />
}

test('a list is searched a second after the last letter, at once by the search key, and in full after "Cancel"', async () => {
  const clock = new FakeClock()
  const search = vi.fn(async (_text: string) => {})
  const services = new Services()
    .add(AppLocalizations, () => new AppLocalizations(async () => '{}'))
    .add(Device, () => ({ userAgent: '' }) as Device)
    .add(EventThrottler, () => new EventThrottler(clock))
  const { unmount } = await render(
    <ServicesContext value={services}>
      <List onSearch={search} />
    </ServicesContext>,
  )
  const asked = () => search.mock.calls.map(([text]) => text)

  await page.getByRole('button', { name: 'Search' }).click()
  await expect.element(page.getByRole('searchbox')).toHaveFocus()
  await userEvent.keyboard('ab')
  await clock.advance(900)
  await userEvent.keyboard('c ')
  await clock.advance(900)
  expect(asked()).toEqual([])
  await clock.advance(100)
  expect(asked()).toEqual(['abc'])
  await userEvent.keyboard('{Enter}')
  expect(asked()).toEqual(['abc', 'abc'])

  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect.element(page.getByRole('button', { name: 'Search' })).toBeVisible()
  await clock.advance(1000)
  expect(asked().at(-1)).toBe('')

  await page.getByRole('button', { name: 'Search' }).click()
  await userEvent.keyboard('d')
  await unmount() // the list may be shown elsewhere, where nobody has searched
  await clock.advance(1000)
  expect(asked().at(-1)).toBe('')
})
