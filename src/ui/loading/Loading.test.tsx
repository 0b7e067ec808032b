import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { Loading } from './Loading'

// On a busy machine the finger may rest before it lifts, which is no swipe.
test.each([
  ['from left to right closes it', 10, 110, true, 1],
  ['from right to left does not', 110, 10, true, 2],
  ['does nothing unless it was allowed to', 10, 110, false, 2],
])('a swipe %s', { retry: 2 }, async (_, from, to, isClosedBySwipe, stackLength) => {
  const { navigator } = await renderStack(null)
  new Loading(navigator).showLoading('Loading...', { isClosedBySwipe })
  const dialog = page.getByRole('dialog')
  await userEvent.dragAndDrop(dialog, dialog, {
    sourcePosition: { x: from, y: 50 },
    targetPosition: { x: to, y: 50 },
    steps: 5,
  })
  expect(navigator.stack).toHaveLength(stackLength)
})
