/*
 * Renders the field inside a right-to-left parent and compares its computed direction while it is
 * empty, when `dir` is left out and the parent's direction is inherited, with that after a value
 * arrives.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TextField } from './TextField'

test('an address keeps its order where texts run from right to left, and an empty field begins with its hint', async () => {
  const field = (value: string) => (
    <div dir="rtl">
      <TextField hintText="العنوان" value={value} onChange={() => {}} />
    </div>
  )
  const { rerender } = await render(field(''))
  const direction = () => getComputedStyle(page.getByRole('textbox').element()).direction
  expect(direction()).toBe('rtl')
  // With `dir="auto"` the first strongly directional letter decides, here the Latin h, so the
  // parent's `rtl` no longer counts.
  await rerender(field('https://example.com/'))
  expect(direction()).toBe('ltr')
})
