/*
 * Real fingers and keys reorder a small list here, and the tests read the outcome from the page
 * itself. The state lives in a parent component: a drop or a button calls its `move`, the new
 * array comes back as `items`, and `order` reads the first rows as they are then drawn. Since a
 * finger may also scroll or swipe, the cases differ in how long it rests and which way it goes.
 */
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { SortableList } from './SortableList'
import { SwipeRow } from './SwipeRow'

function Words() {
  const [words, setWords] = useState(['apple', 'brave', 'candle', 'drift', ...'efghijklmnop'])
  // `to` counts in the list without the moved row, so the removal comes first. From 0 to 2, apple
  // leaves brave, candle, drift and goes in before drift.
  const move = (from: number, to: number) => setWords(words.toSpliced(from, 1).toSpliced(to, 0, words[from] ?? ''))
  return (
    <div data-testid="scroller" style={{ blockSize: 400, overflow: 'auto' }}>
      <SortableList items={words} keyOf={(word) => word} onMove={move}>
        {(word) => (
          <SwipeRow actions={[{ label: 'Delete', icon: null, color: 'red', onTap: () => {} }]}>
            <p style={{ blockSize: 60 }}>{word}</p>
          </SwipeRow>
        )}
      </SortableList>
    </div>
  )
}

/** Rows are drawn once the list knows what is in sight. */
async function renderWords() {
  await renderStack(<Words />)
  await expect.element(page.getByText('apple')).toBeVisible()
}

/** On a busy machine, a finger that moves at once would rest long enough to pick up a row. */
function neverRest() {
  // Faked timers stand still until they are advanced, and nothing here does that, so a delay kept
  // by `setTimeout` can't run out.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
}

const order = () => [...document.querySelectorAll('li p')].slice(0, 4).map((row) => row.textContent)
const unchanged = ['apple', 'brave', 'candle', 'drift']

test.each([
  [
    'a row that is held first goes where the finger takes it',
    130,
    { holdMs: 450 },
    ['brave', 'candle', 'apple', 'drift'],
  ],
  ['a finger that moves at once scrolls', -30, {}, unchanged],
])('%s', async (_, down, pace, expected) => {
  await renderWords()
  if (down < 0) neverRest()
  await drag(page.getByText('apple').element(), [0, down], pace)
  await expect.poll(order).toEqual(expected)
  // Both cases need this: the finger that scrolls must move the list, and the one with a row in
  // hand must not.
  await expect.poll(() => page.getByTestId('scroller').element().scrollTop > 0).toBe(down < 0)
})

test('a slow swipe uncovers the actions and lifts no row', async () => {
  await renderWords()
  neverRest()
  const row = page.getByText('apple').element()
  // Eight steps of 80 ms last longer than the 350 ms that pick up a row, so only the halted clock
  // rules that out.
  await drag(row, [-150, 40], { stepMs: 80 })
  await expect.poll(() => row.getBoundingClientRect().left).toBeLessThan(-100)
  expect(order()).toEqual(unchanged)
})

test('the keyboard moves rows and stays with them', async () => {
  await renderWords()
  page.getByRole('button', { name: 'Move Down' }).first().element().focus()
  // The second Enter reaches apple's button only if the focus went along with the row: 0 to 1,
  // then 1 to 2.
  await userEvent.keyboard('{Enter}{Enter}')
  expect(order()).toEqual(['brave', 'candle', 'apple', 'drift'])
})
