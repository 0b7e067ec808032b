/*
 * A list of 5000 rows shares its scroller with a tall block that can be folded away. Each test
 * folds it first, so the list has to notice its new place before the right rows can be drawn. Then
 * the tests jump far down and look at which rows exist, which one keeps the focus and what a tap
 * would hit.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { VirtualList } from './VirtualList'

const items = Array.from({ length: 5000 }, (_, index) => index)

function Words() {
  const [isOpen, setOpen] = useState(true)
  return (
    <div data-testid="scroller" style={{ blockSize: 600, overflow: 'auto' }}>
      <button type="button" onClick={() => setOpen(false)}>
        {'Fold'}
      </button>
      {isOpen && <div style={{ blockSize: 3000 }} />}
      <VirtualList items={items} keyOf={(item) => item}>
        {(item) => <button type="button" style={{ display: 'block', blockSize: 40 }}>{`word ${item}`}</button>}
      </VirtualList>
    </div>
  )
}

test('a long list draws what is in sight, whatever goes on above it', async () => {
  await renderStack(<Words />)
  await page.getByRole('button', { name: 'Fold' }).click()
  await expect.element(page.getByText('word 10', { exact: true })).toBeVisible()
  const scroller = page.getByTestId('scroller').element()
  scroller.scrollTop = 100_000
  // Rows are 40 px high, so 100,000 px down is about row 2500.
  await expect.element(page.getByText('word 2500', { exact: true })).toBeVisible()
  // About 15 rows fill the 600 px; the rest of the limit leaves room for those drawn around them.
  expect(scroller.querySelectorAll('li').length).toBeLessThan(40)
})

test('the row with the focus stays when it scrolls out of sight', async () => {
  await renderStack(<Words />)
  await page.getByRole('button', { name: 'Fold' }).click()
  const word = page.getByText('word 10', { exact: true })
  await expect.element(word).toBeVisible()
  const row = word.element() as HTMLElement
  row.focus()
  page.getByTestId('scroller').element().scrollTop = 100_000
  await expect.element(page.getByText('word 2500', { exact: true })).toBeVisible()
  // Row 10 is now far out of sight. Had it been taken out of the page, the focus would have fallen
  // back to the body.
  expect(document.activeElement).toBe(row)
})

test('a row can be tapped as soon as the list stands still', async () => {
  await renderStack(<Words />)
  await page.getByRole('button', { name: 'Fold' }).click()
  const scroller = page.getByTestId('scroller').element()
  scroller.scrollTop = 4000
  await expect.element(page.getByText('word 100', { exact: true })).toBeVisible()
  const { x, y, height } = page.getByText('word 100', { exact: true }).element().getBoundingClientRect()
  // `elementFromPoint` passes over whatever has `pointer-events: none`, so this fails if the list
  // is still out of reach after scrolling. It asks once, without polling, as a later answer would
  // hide the delay.
  expect(document.elementFromPoint(x + 1, y + height / 2)?.textContent).toBe('word 100')
})
