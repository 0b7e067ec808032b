/*
 * Drags pages with a simulated finger and checks which page ends up in sight and which turns are
 * reported. A stateful wrapper feeds each reported index back, as the pager doesn't keep the index
 * itself. The last test puts a swipeable row inside the page, where both want the same gesture.
 */
import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { Pager } from './Pager'
import { SwipeRow } from './SwipeRow'

interface PagesProps {
  start: number
  onTurn: (index: number) => void
  children?: (content: ReactNode) => ReactNode
}

function Pages({ start, onTurn, children = (content) => content }: PagesProps) {
  const [index, setIndex] = useState(start)
  const turn = (next: number) => {
    onTurn(next)
    setIndex(next)
  }
  return (
    <Pager count={3} index={index} onIndexChange={turn}>
      {(number) => children(<p>{`page ${number}`}</p>)}
    </Pager>
  )
}

const pageAt = (index: number) => page.getByText(`page ${index}`).element()
const left = (index: number) => pageAt(index).getBoundingClientRect().left

// Long steps make a slow drag, which the distance decides; short ones make a flick, where the
// direction counts. A pull of 60 to the right from page 1 leads to 1 - 1 = 0. From page 2 a pull
// to the left would lead to 3, which doesn't exist, so nothing is reported.
test.each([
  ['turns to the next page past the half', 0, -250, 60, 1],
  ['comes back before that', 0, -100, 60, 0],
  ['turns with a flick', 1, 60, 8, 0],
  ['ends at the last page', 2, -300, 10, 2],
])('a swipe %s', async (_, start, distance, stepMs, end) => {
  const onTurn = vi.fn()
  await renderStack(<Pages start={start} onTurn={onTurn} />)
  await drag(pageAt(start), [distance, 0], { stepMs })
  await expect.poll(() => left(end)).toBe(0)
  expect(onTurn.mock.calls).toEqual(start === end ? [] : [[end]])
})

test('a swipe belongs to the row under the finger when that has a use for it', async () => {
  const onTurn = vi.fn()
  await renderStack(
    <Pages start={1} onTurn={onTurn}>
      {(content) => (
        <SwipeRow actions={[{ label: 'Delete', icon: null, color: 'red', onTap: () => {} }]}>{content}</SwipeRow>
      )}
    </Pages>,
  )
  // To the left the row has an action to uncover, so it moves and the pager stays.
  await drag(pageAt(1), [-150, 0])
  await expect.poll(() => left(1)).toBe(-195)
  expect(onTurn).not.toHaveBeenCalled()
  // Closes the row, so that the next drag starts from its resting place.
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => left(1)).toBe(0)
  // On this side the row has no actions, so the same kind of drag now turns the page.
  await drag(pageAt(1), [150, 0])
  await expect.poll(() => onTurn.mock.calls).toEqual([[0]])
})
