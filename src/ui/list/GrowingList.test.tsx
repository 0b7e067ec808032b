/*
 * Guards against a double fetch: while new rows wait to be drawn, the footer still stands at the
 * old end and in sight, which must not count as reaching the end again.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { GrowingList } from './GrowingList'

const partSize = 20

function Words({ onLoad }: { onLoad: () => void }) {
  const [words, setWords] = useState(Array.from({ length: partSize }, (_, index) => `word ${index}`))
  const load = async () => {
    onLoad()
    // Doubles the list and numbers on from its length, so 20 words become 40 and the words stay
    // unique as keys.
    setWords((known) => [...known, ...known.map((_, index) => `word ${known.length + index}`)])
    return true
  }
  return (
    <div data-testid="scroller" style={{ blockSize: 500, overflow: 'auto' }}>
      <GrowingList items={words} keyOf={(word) => word} hasMore onLoad={load}>
        {(word) => <p style={{ blockSize: 60 }}>{word}</p>}
      </GrowingList>
    </div>
  )
}

test('a part that is still being drawn is no reason to fetch the next one', async () => {
  const onLoad = vi.fn()
  await renderStack(<Words onLoad={onLoad} />)
  const scroller = page.getByTestId('scroller').element()
  await expect.element(page.getByText('word 0', { exact: true })).toBeVisible()
  // The browser limits this to the greatest possible offset, which brings the footer into view.
  scroller.scrollTop = scroller.scrollHeight
  await expect.element(page.getByText(`word ${partSize}`, { exact: true })).toBeInTheDocument()
  // Counted as soon as the first new row exists; an early second request would show here.
  expect(onLoad).toHaveBeenCalledTimes(1)
})
