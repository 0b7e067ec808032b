/*
 * Swipes, taps, scrolling and keys act on rows in a scrolling list, and two things are watched:
 * how far the first row has slid, and which callbacks ran. Most tests first wait until the row is
 * fully open, as what closes it is only listened for while it is open. The last test swaps the
 * actions of a single row instead, to see that its button survives.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { SwipeRow } from './SwipeRow'

const words = ['apple', 'brave', 'candle', 'drift', 'eager', 'fable']
/**
 * Without `exact`, "apple" would also find the button "Delete apple".
 */
const row = (word: string) => page.getByRole('button', { name: word, exact: true })

async function showRows(dir = 'ltr') {
  const heard: string[] = []
  const action = (word: string) => ({
    label: `Delete ${word}`,
    icon: null,
    color: 'red',
    onTap: () => heard.push(`delete ${word}`),
  })
  await renderStack(
    <div dir={dir} data-testid="list" style={{ blockSize: 300, overflow: 'auto' }}>
      {words.map((word) => (
        <SwipeRow key={word} paneShare={0.5} actions={[action(word)]}>
          <button
            type="button"
            style={{ inlineSize: '100%', blockSize: 60 }}
            onClick={() => heard.push(`open ${word}`)}
          >
            {word}
          </button>
        </SwipeRow>
      ))}
    </div>,
  )
  /** How far the first row has gone from its place. */
  const way = () => Math.round(row('apple').element().getBoundingClientRect().left)
  return { heard, way }
}

// The pane takes half of the row, as "Delete" needs only 6 × 0.026 = 0.156 of it; 195 px is half
// of 390. A slow pull opens past 97.5 px, so 150 does and 70 doesn't. In the flick, 40 px are
// enough because speed decides before distance.
test.each([
  ['opens when it is pulled past half of its actions', 'ltr', -150, 60, -195],
  ['closes again before that', 'ltr', -70, 60, 0],
  ['opens with a short flick', 'ltr', -40, 8, -195],
  ['has nothing on its other side', 'ltr', 150, 10, 0],
  ['opens the other way where the language reads from right to left', 'rtl', 150, 60, 195],
])('a row %s', async (_, dir, distance, stepMs, expected) => {
  const { way, heard } = await showRows(dir)
  await drag(row('apple').element(), [distance, 0], { stepMs })
  await expect.poll(way).toBe(expected)
  // The finger goes down and up on a button, yet a swipe must not count as a tap on it.
  expect(heard).toEqual([])
})

test('an open row closes when another one is touched, and that touch does nothing else', async () => {
  const { heard, way } = await showRows()
  await drag(row('apple').element(), [-150, 0])
  await expect.poll(way).toBe(-195)
  await row('brave').click()
  await expect.poll(way).toBe(0)
  expect(heard).toEqual([])
  // Closing took the listeners away, so this click gets through.
  await row('brave').click()
  await expect.poll(() => heard).toEqual(['open brave'])
})

test('an open row closes when its list scrolls', async () => {
  const { way } = await showRows()
  await drag(row('apple').element(), [-150, 0])
  await expect.poll(way).toBe(-195)
  // Six rows of 60 px in a view of 300 leave 60 px to scroll.
  page.getByTestId('list').element().scrollTop = 30
  await expect.poll(way).toBe(0)
})

test('the keyboard uncovers the actions and uses them', async () => {
  const { heard, way } = await showRows()
  row('apple').element().focus()
  // The action is in the page by name even before it is drawn, so Tab can reach it; the visible
  // focus then opens the row.
  await userEvent.tab()
  await expect.poll(way).toBe(-195)
  await userEvent.keyboard('{Enter}')
  expect(heard).toEqual(['delete apple'])
  await expect.poll(way).toBe(0)
})

test('Escape closes an open row, and not the sheet that it lies in', async () => {
  const { way } = await showRows()
  await drag(row('apple').element(), [-150, 0])
  await expect.poll(way).toBe(-195)
  const isHandled = new Promise((resolve) => {
    // The row listens on the document while the event is captured, this listener when it bubbles,
    // so it sees what the row has already decided.
    document.addEventListener('keydown', (event) => resolve(event.defaultPrevented), { once: true })
  })
  await userEvent.keyboard('{Escape}')
  expect(await isHandled).toBe(true)
  await expect.poll(way).toBe(0)
})

function ChosenRow() {
  const [isChosen, setChosen] = useState(false)
  return (
    <SwipeRow actions={isChosen ? [] : [{ label: 'Delete', icon: null, color: 'red', onTap() {} }]}>
      <button type="button" onClick={() => setChosen(true)}>
        {'apple'}
      </button>
    </SwipeRow>
  )
}

// Were the row swapped for a plain `div`, React would build a new button and the focus would be
// gone.
test('a row that loses its actions keeps the focus', async () => {
  await renderStack(<ChosenRow />)
  await row('apple').click()
  await expect.element(row('Delete')).not.toBeInTheDocument()
  await expect.element(row('apple')).toHaveFocus()
})
