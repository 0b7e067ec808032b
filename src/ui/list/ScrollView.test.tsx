/*
 * Checks pull to refresh from the finger to the message, and the keyboard's way to it. The helper
 * renders a list of 2000 in a view of 400 and hands back the spy, the scroller and a function that
 * pulls.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { ScrollView } from './ScrollView'

async function showList(answer: () => Promise<boolean> = async () => true) {
  const onRefresh = vi.fn(answer)
  await renderStack(
    <div style={{ blockSize: 400 }}>
      <ScrollView onRefresh={onRefresh}>
        <div data-testid="content" style={{ blockSize: 2000 }} />
      </ScrollView>
    </div>,
  )
  const scroller = page.getByTestId('content').element().parentElement as HTMLElement
  // The gesture is imported on demand, and a pull before its handlers are attached would do
  // nothing.
  await expect.poll(() => scroller.hasAttribute('data-pulls')).toBe(true)
  return { onRefresh, scroller, pull: (distance: number) => drag(scroller, [0, distance]) }
}

test.each([
  ['refresh_succeeded', async () => true],
  ['refresh_failed', async () => false],
])('a pull refreshes once, says what became of it and goes: %s', async (text, answer) => {
  const { pull, onRefresh } = await showList(answer)
  // Starts watching before the pull and is awaited after it, or the short message could be missed.
  const isTold = expect.element(page.getByText(text)).toBeInTheDocument() // for a second only
  // With resistance, 180 moves the indicator by about 90, beyond the 70 that trigger a refresh;
  // the 60 of the next test gives only about 41.
  await pull(180)
  await isTold
  expect(onRefresh).toHaveBeenCalledTimes(1)
  await expect.element(page.getByText('pull_to_refresh')).toBeInTheDocument()
})

test('a short pull refreshes nothing, and a scrolled list scrolls back', async () => {
  const { pull, scroller, onRefresh } = await showList()
  await pull(60)
  scroller.scrollTop = 500
  await expect.poll(() => scroller.hasAttribute('data-scrolled')).toBe(true)
  // Long enough to refresh, but a pull is accepted only at offset 0, so here it just scrolls.
  await pull(180)
  await expect.poll(() => scroller.scrollTop).toBeLessThan(500)
  expect(onRefresh).not.toHaveBeenCalled()
})

test('the keyboard refreshes too', async () => {
  const { onRefresh } = await showList()
  // The hidden button comes before the scroller and so gets the focus first.
  await userEvent.tab()
  await userEvent.keyboard('{Enter}')
  expect(onRefresh).toHaveBeenCalledTimes(1)
})
