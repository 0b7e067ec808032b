/*
 * Checks how a page lives with the on-screen keyboard: which taps leave the focus in a text field,
 * and which pages shrink when the keyboard covers their lower part.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'
import { BasePage } from './BasePage'
import { followKeyboard } from './followKeyboard'

test('a tapped button leaves the keyboard to the text field, the empty page puts it away', async () => {
  await renderStack(
    <BasePage title="Search" actions={<button type="button">{'Clear'}</button>}>
      <input aria-label="Word" />
    </BasePage>,
  )
  const field = page.getByLabelText('Word')
  await field.click()
  await page.getByRole('button', { name: 'Clear' }).click()
  await expect.element(field).toHaveFocus()
  // Hits the body away from any button or link, so the browser's usual loss of focus goes ahead.
  await page.getByRole('main').click({ position: { x: 200, y: 400 } })
  await expect.element(field).not.toHaveFocus()
})

test('only a page that asks for it makes room for the keyboard', async () => {
  // A phone whose keyboard takes 300 pixels.
  const viewport = Object.assign(new EventTarget(), { height: innerHeight, scale: 1, offsetTop: 0 }) as VisualViewport
  const stop = followKeyboard(viewport)
  // With a window 800 px high, 500 stay visible and `--keyboard-height` becomes 300px.
  Object.assign(viewport, { height: innerHeight - 300 })
  viewport.dispatchEvent(new Event('resize'))

  const { navigator } = await renderStack(<BasePage bottomBar="Covered" />)
  navigator.open({ content: <BasePage isResizedForKeyboard bottomBar="In sight" /> })
  const bottom = (text: string) => page.getByText(text).element().getBoundingClientRect().bottom
  await expect.element(page.getByText('In sight')).toBeInTheDocument()
  expect([bottom('Covered'), bottom('In sight')]).toEqual([innerHeight, innerHeight - 300])
  stop()
  // Stopping only removes the listeners; the last height would stay on the root and reach later
  // tests.
  document.documentElement.style.removeProperty('--keyboard-height')
})
