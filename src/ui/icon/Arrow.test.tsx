/*
 * Checks the computed `scale` of an `Arrow`: it is mirrored when either right-to-left text or
 * `isBack` applies, while both together cancel each other out.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { Arrow } from './Arrow'

test.each([
  ['ltr', false, 'none'],
  ['ltr', true, '-1 1'],
  ['rtl', false, '-1 1'],
  ['rtl', true, 'none'],
] as const)('where texts run %s, an arrow (back: %s) points the right way', async (dir, isBack, scale) => {
  const { container } = await render(
    <p dir={dir}>
      <Arrow isBack={isBack} />
    </p>,
  )
  expect(getComputedStyle(container.querySelector('span') as Element).scale).toBe(scale) // the glyph points right
})
