import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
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
  flushSync(() => tap(words, 0)) // the new page is there, but nobody has seen it yet
  tap(sentences, 200)
  expect(navigator.stack).toHaveLength(2)
  await expect.poll(() => words?.closest('[inert]')).not.toBeNull()
})
