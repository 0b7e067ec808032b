/*
 * Checks how `StatusView` and the shared `Retries` store work together: a new round calls
 * `onRetry` of failed views, and an expected account hides the failure for as long as it is
 * pending.
 */
import { expect, test, vi } from 'vitest'
import { renderStack } from '#/ui/testing/renderStack'
import { Retries } from './Retries'
import { StatusView } from './StatusView'

test('what failed is asked for once more when it may come now, and what is there or on its way is left alone', async () => {
  const retries = { failed: vi.fn(), loading: vi.fn(), ready: vi.fn() }
  const { screen, services } = await renderStack(
    (['failed', 'loading', 'ready'] as const).map((status) => (
      <StatusView key={status} status={status} onRetry={retries[status]}>
        Content
      </StatusView>
    )),
  )
  await expect.element(screen.getByText('Failed to load')).toBeVisible()
  // Merely being drawn as failed must not ask again; that takes a change of round.
  expect(retries.failed).not.toHaveBeenCalled()
  services.get(Retries).begin()
  await expect.poll(() => retries.failed.mock.calls).toHaveLength(1)
  expect([retries.loading, retries.ready].flatMap(({ mock }) => mock.calls)).toEqual([])
})

test('nothing has failed while an account is on its way, with which it will come', async () => {
  const { screen, services } = await renderStack([
    <StatusView key="words" status="failed" onRetry={() => {}}>
      Content
    </StatusView>,
  ])
  await expect.element(screen.getByText('Failed to load')).toBeVisible()
  // Takes the resolver out of the promise, so that the test decides when the account arrives.
  let arrive = () => {}
  const account = new Promise<void>((resolve) => {
    arrive = resolve
  })
  // Not awaited, as it ends only after `arrive()` below.
  void services.get(Retries).expect(account)
  await expect.element(screen.getByText('Failed to load')).not.toBeInTheDocument()
  await expect.element(screen.getByRole('status')).toBeVisible()
  arrive()
  // The status was "failed" throughout, so the message comes back once the wait is over.
  await expect.element(screen.getByText('Failed to load')).toBeVisible()
})
