/*
 * Opens a GrowingSheet in a navigator's popup, then pulls or taps its handle and compares its
 * height with the window's. Heights are shares of the window: 0.8 is the usual one and 1 the full
 * screen.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { drag } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { GrowingSheet } from './GrowingSheet'

async function open() {
  const { navigator } = await renderStack(null)
  const content = () => (
    <GrowingSheet label="Talk" onClose={() => {}}>
      {() => null}
    </GrowingSheet>
  )
  navigator.open({ kind: 'popup', content })
  const sheet = page.getByRole('dialog', { name: 'Talk' })
  const height = () => sheet.element().getBoundingClientRect().height / window.innerHeight
  await expect.poll(height).toBeCloseTo(0.8)
  // A drag that starts while the sheet still moves in would begin from a height in between.
  await expect.poll(() => sheet.element().getAnimations()).toHaveLength(0)
  return height
}

// Steps of 150 ms are too slow for a fling, so the height reached decides, with 0.9 as the border.
// At 8 ms the direction of the fling decides.
test.each([
  ['pulled up slowly to nearly the whole screen fills it', -130, 150, 1],
  ['pulled up slowly a little falls back', -50, 150, 0.8],
  ['flung up fills the screen', -60, 8, 1],
  ['pulled down stays', 200, 8, 0.8],
])('a sheet that is %s', async (_, distance, stepMs, share) => {
  const height = await open()
  await drag(page.getByRole('button', { name: 'Expand' }).element(), [0, distance], { stepMs })
  await expect.poll(height).toBeCloseTo(share)
})

test('a tap on its handle makes a sheet high, and low again', async () => {
  const height = await open()
  const errors: string[] = []
  // An error thrown in an event handler doesn't reject the click, so it has to be caught at the
  // window.
  const listen = ({ message }: ErrorEvent) => void errors.push(message)
  window.addEventListener('error', listen)
  for (const [name, share] of [
    ['Expand', 1],
    ['Collapse', 0.8],
  ] as const) {
    await page.getByRole('button', { name }).click()
    await expect.poll(height).toBeCloseTo(share)
  }
  window.removeEventListener('error', listen)
  expect(errors).toEqual([])
})
