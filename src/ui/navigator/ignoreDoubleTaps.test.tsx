/*
 * Checks which of two quick taps count, by sending clicks with made-up times to whatever button
 * lies on top. Every button fills the screen, so both taps hit the same place and only time, label
 * and stack decide.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import type { Navigator } from './Navigator'

const corner = { position: 'fixed', inset: 0 } as const

/** A finger in the same place at these times. */
function tapAt(...times: number[]) {
  for (const time of times) {
    const event = new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX: 20, clientY: 20 })
    // An own property hides the event's read-only time, so gaps are exact however long the drawing
    // takes.
    Object.defineProperty(event, 'timeStamp', { value: time })
    const [top] = [...document.querySelectorAll('[data-kind="page"]:not([inert]) button')].slice(-1)
    top?.dispatchEvent(event)
  }
}

const back = (navigator: Navigator, title: string) => (
  <button type="button" aria-label="Back" style={corner} onClick={() => navigator.pop()}>
    {title}
  </button>
)

test('the second tap of a double tap undoes nothing of what the first one did', async () => {
  const open = () => void navigator.open({ content: back(navigator, 'My page') })
  const { navigator } = await renderStack(
    <button type="button" aria-label="Mine" style={corner} onClick={() => open()} />,
  )
  tapAt(1000)
  await expect.element(page.getByText('My page')).toBeVisible()
  // 300 ms is under the limit of 400 and the top has changed, so this tap is swallowed. The one at
  // 2000 comes 700 ms later and counts afresh.
  tapAt(1300)
  expect(navigator.stack).toHaveLength(2)
  tapAt(2000)
  await expect.element(page.getByText('My page')).not.toBeInTheDocument()
  tapAt(2300)
  expect(navigator.stack).toHaveLength(1)
})

test('two quick taps on "Back" leave two pages', async () => {
  const { navigator } = await renderStack('Home')
  for (const name of ['Book', 'Word']) navigator.open({ content: back(navigator, name) })
  await expect.element(page.getByText('Word')).toBeVisible()
  tapAt(1000)
  await expect.element(page.getByText('Book')).toBeVisible()
  // Passes although it is quick: the first tap closed a page and both buttons are labelled "Back".
  // Three pages less two leave one.
  tapAt(1300)
  expect(navigator.stack).toHaveLength(1)
})

test('the second tap on a button that closes its page reaches no button of the page below', async () => {
  const { navigator } = await renderStack(
    <button type="button" style={corner} onClick={() => void navigator.open({ content: 'Player' })}>
      Play
    </button>,
  )
  const done = (
    <button type="button" style={corner} onClick={() => navigator.pop()}>
      Done
    </button>
  )
  navigator.open({ content: done })
  await expect.element(page.getByText('Done')).toBeVisible()
  tapAt(1000)
  await expect.element(page.getByText('Done')).not.toBeInTheDocument()
  // "Done" has a text but no label, so this isn't taken for a repeated "Back", and "Play" opens
  // nothing.
  tapAt(1300)
  expect(navigator.stack).toHaveLength(1)
})
