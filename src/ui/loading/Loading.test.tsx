/*
 * Drags an open loading dialog sideways in a real browser and reads the outcome from the
 * navigator's stack.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { Loading } from './Loading'

// Columns: name, horizontal distance, whether swiping is allowed, and the stack length afterwards,
// where 2 means page plus dialog and 1 the page alone.
test.each([
  ['from left to right closes it', 50, true, 1],
  ['from right to left does not', -50, true, 2],
  ['does nothing unless it was allowed to', 50, false, 2],
])('a swipe %s', async (_, distance, isClosedBySwipe, stackLength) => {
  const { navigator } = await renderStack(null)
  new Loading(navigator).showLoading('Loading...', { isClosedBySwipe })
  const dialog = page.getByRole('dialog')
  await expect.element(dialog).toBeVisible()
  await drag(dialog.element(), [distance, 0])
  await expect.poll(() => navigator.stack).toHaveLength(stackLength)
})
