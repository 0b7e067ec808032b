/*
 * Checks two promises of the navigator's view: a covered page takes no more taps, and the focus
 * returns to the button that opened a page. The first test taps through raw events, the second
 * through real input, because only that sets `:focus-visible`.
 */
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { renderStack } from '#/ui/testing/renderStack'

test('a page is out of reach from the moment in which another one covers it', async () => {
  const open = (content: string) => void navigator.open({ content })
  const { navigator } = await renderStack(
    <>
      <button type="button" onClick={() => open('The words')}>
        {'Words'}
      </button>
      <button type="button" onClick={() => open('The sentences')}>
        {'Sentences'}
      </button>
    </>,
  )
  const [words, sentences] = page.getByRole('button').elements()
  const tap = (button: Element | undefined, clientX: number) =>
    button?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true, detail: 1, clientX }))
  // `flushSync` draws the new stack before the second tap, while "inert" still waits for the next
  // drawing. That tap lands 200 px away, beyond the 40 px of a double tap, so only the covered
  // page's own click guard can stop it.
  flushSync(() => tap(words, 0)) // the new page is there, but nobody has seen it yet
  tap(sentences, 200)
  expect(navigator.stack).toHaveLength(2)
  await expect.poll(() => words?.closest('[inert]')).not.toBeNull()
})

test.each([
  { name: 'who goes by keyboard finds the focus framed again', isFramed: true },
  { name: 'what was tapped has no frame after something was typed on the page above', isFramed: false },
])('$name', async ({ isFramed }) => {
  const open = () => void navigator.open({ content: <input aria-label="Word" /> })
  const { navigator } = await renderStack(
    <button type="button" onClick={open}>
      {'Search'}
    </button>,
  )
  const button = page.getByRole('button', { name: 'Search' })
  // Typing "happy" later would make a plain `focus()` frame the button in both cases, so the view
  // must remember how it was focused.
  if (isFramed) await userEvent.keyboard('{Tab}{Enter}')
  else await button.click()
  await page.getByRole('textbox', { name: 'Word' }).click()
  await userEvent.keyboard('happy')
  navigator.pop()
  await expect.element(button).toHaveFocus()
  expect(button.element().matches(':focus-visible')).toBe(isFramed)
})
