/*
 * Checks the panels in a real browser, as much depends on focus, layout and measured text. The
 * menu tests go through `renderStack`, whose navigator shows whether the popup has gone from the
 * stack.
 */
import { useEffect, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { AutoSizeText } from './AutoSizeText'
import { BottomProgressBar } from './BottomProgressBar'
import { ItemTile } from './ItemTile'
import { type MenuItemDataModel, MenuPanel } from './MenuPanel'

/**
 * The order matters: the first entry gets the focus on opening, so one ArrowDown reaches 'Clear'.
 */
const items: MenuItemDataModel[] = [
  { key: 'settings', title: 'Settings', icon: 'edit' },
  { key: 'clear', title: 'Clear', icon: 'list_item_delete', isDestructive: true },
]

// Each row holds a name, a way to close the menu and the items that should be reported. The tap at
// 300 pixels down is measured from the menu's corner and meant to land below its two entries,
// hence `force`.
test.each([
  ['an entry', () => page.getByRole('menuitem', { name: 'Clear' }).click(), [items[1]]],
  ['the keyboard', () => userEvent.keyboard('{ArrowDown}{Enter}'), [items[1]]],
  ['Escape', () => userEvent.keyboard('{Escape}'), []],
  ['a tap beside it', () => page.getByRole('menu').click({ position: { x: 40, y: 300 }, force: true }), []],
])('a menu closes and tells only of a choice: %s', async (_, close, chosen) => {
  const onSelected = vi.fn()
  const { navigator } = await renderStack(<MenuPanel items={items} onSelected={onSelected} />)
  await page.getByRole('button', { name: 'More' }).click()
  // Waits for the focus, without which the keys of the next step would not reach the menu.
  await expect.element(page.getByRole('menuitem', { name: 'Settings' })).toHaveFocus()
  await close()
  expect(navigator.stack).toHaveLength(1)
  // One call with one item flattens to a list of that item, and no call to an empty list.
  expect(onSelected.mock.calls.flat()).toEqual(chosen)
})

/** A page whose text comes when it is told to. */
function WaitingPage({ arrival, onSelected }: { arrival: Promise<string>; onSelected: (text: string) => void }) {
  const [text, setText] = useState('')
  useEffect(() => void arrival.then(setText), [arrival])
  return (
    <>
      <p>{text}</p>
      <MenuPanel items={items} onSelected={() => onSelected(text)} />
    </>
  )
}

test('a menu tells of the choice to its page as that is by then', async () => {
  const { promise, resolve } = Promise.withResolvers<string>()
  const onSelected = vi.fn()
  await renderStack(<WaitingPage arrival={promise} onSelected={onSelected} />)
  // The menu opens while the text is still empty. A callback kept from that moment would report ''
  // and fail the test.
  await page.getByRole('button', { name: 'More' }).click()
  resolve('It is here.')
  await expect.element(page.getByText('It is here.')).toBeInTheDocument()
  await page.getByRole('menuitem', { name: 'Clear' }).click()
  await expect.poll(() => onSelected.mock.calls).toEqual([['It is here.']])
})

// The first menu stands at 154: 100 for the button's top, 44 for its height and the gap of 10. By
// the same sum the second would start at 844; 724 shows that it is moved up to stay in view.
test.each([
  ['below its button', 100, 154],
  ['on the screen', 790, 724],
])('a menu opens %s', async (_, top, expected) => {
  await renderStack(
    <div style={{ position: 'absolute', top }}>
      <MenuPanel items={items} onSelected={() => {}} />
    </div>,
  )
  await page.getByRole('button', { name: 'More' }).click()
  await expect.element(page.getByRole('menu')).toBeVisible()
  expect(page.getByRole('dialog').element().getBoundingClientRect().top).toBe(expected)
})

test('a long headword shrinks until five lines hold it, a short one stays large', async () => {
  const sentence = 'It is never too late to be what you might have been. '
  await renderStack(
    <>
      <AutoSizeText text="serendipity" maxFontSize={32} />
      <AutoSizeText text={sentence.repeat(3)} maxFontSize={32} />
      <AutoSizeText text={sentence.repeat(20)} maxFontSize={32} />
    </>,
  )
  // The size is set on the span around each `bdi`, which inherits it.
  const sizes = [...document.querySelectorAll('bdi')].map((text) => Number.parseFloat(getComputedStyle(text).fontSize))
  expect(sizes[0]).toBeGreaterThan(31)
  expect(sizes[1]).toBeGreaterThan(16)
  expect(sizes[1]).toBeLessThan(31)
  expect(sizes[2]).toBe(16)
})

// A progress of 0.999 gives 99.9, which is cut to 99 and not rounded to 100. The 0 would vanish if
// the tile tested its value for truth instead of for `undefined`.
test('numbers are shown as they are: a value of 0, and no 100 % before the end', async () => {
  const state = { progress: 0.999, message: 'Preparing', showPercent: true, isLoading: false }
  await renderStack(
    <>
      <ItemTile title="Words to review" value={0} />
      <BottomProgressBar state={state} backgroundColor="grey" />
    </>,
  )
  await expect.element(page.getByText('0', { exact: true })).toBeVisible()
  await expect.element(page.getByText('99%')).toBeVisible()
})
