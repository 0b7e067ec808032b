/*
 * Runs the footer of a growing list inside a real scroller, where plain blocks stand for the
 * parts. It covers fetching near the end, the stop after a failure until the button is clicked,
 * and short parts that follow each other without scrolling.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { LoadMore } from './LoadMore'

function Articles({ onLoad, partSize = 1000 }: { onLoad: () => Promise<boolean>; partSize?: number }) {
  const [parts, setParts] = useState(1)
  const load = async () => {
    const isDone = await onLoad()
    // A failed answer adds no part, so the end comes after two successes, when three parts are
    // there.
    if (isDone) setParts((count) => count + 1)
    return isDone
  }
  return (
    <div data-testid="scroller" style={{ blockSize: 500, overflow: 'auto' }}>
      <div style={{ blockSize: parts * partSize }} />
      <LoadMore hasMore={parts < 3} onLoad={load} />
    </div>
  )
}

test('a list fetches its next part near its end, and after a failure waits for the learner', async () => {
  // The first answer comes by scrolling, the failure too, and the third only by the click.
  const answers = [true, false, true]
  const onLoad = vi.fn(async () => answers.shift() ?? true)
  await renderStack(<Articles onLoad={onLoad} />)
  const scroller = page.getByTestId('scroller').element()
  const retry = page.getByRole('button', { name: 'load_failed' })

  scroller.scrollTop = 1000
  await expect.poll(() => scroller.scrollHeight).toBeGreaterThan(2000)
  expect(onLoad).toHaveBeenCalledTimes(1)
  scroller.scrollTop = 2000
  await expect.element(retry).toBeVisible()
  // Still two: a failed status keeps the observer from being set up again.
  expect(onLoad).toHaveBeenCalledTimes(2)
  await retry.click()
  await expect.element(page.getByText('no_more_data')).toBeInTheDocument()
})

// Three parts of 50 never fill the view of 500, so the footer stays in sight throughout. An
// observer reports only changes, so this passes only if a new one is made after each part.
test('parts that are there at once are fetched until they fill the page', async () => {
  await renderStack(<Articles onLoad={async () => true} partSize={50} />)
  await expect.element(page.getByText('no_more_data')).toBeInTheDocument()
})
