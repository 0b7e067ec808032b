/*
 * Renames the tabs while the index stays, and compares the left edge and width of mark and chosen
 * tab.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TabBar } from './TabBar'

test('the mark stays under the chosen tab when the language changes', async () => {
  const draw = (tabs: string[]) => (
    <TabBar tabs={tabs} index={1} onIndexChange={() => {}} layout="start" indicator={<hr />} />
  )
  const screen = await render(draw(['Day', 'Week']))
  await screen.rerender(draw(['Heute', 'Diese Woche']))
  const spanOf = (element: Element | null | undefined) => {
    const { left, width } = element?.getBoundingClientRect() ?? new DOMRect()
    return [Math.round(left), Math.round(width)]
  }
  // The separator is the `hr` given as the indicator; its parent is the element that `TabBar`
  // moves and sizes.
  const mark = () => spanOf(page.getByRole('separator').element().parentElement)
  await expect.poll(mark).toEqual(spanOf(page.getByRole('tab', { selected: true }).element()))
})
