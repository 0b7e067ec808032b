/*
 * Opens a photo above a plain page and checks the gestures by the photo's width and by the length
 * of the navigator's stack: 2 while it is open, 1 once it has closed. Time is moved by hand
 * through the clock that `renderStack` returns.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { Clock } from '#/base/Clock'
import { drag, tap } from '#/ui/testing/drag'
import { renderStack } from '#/ui/testing/renderStack'
import { showPhoto } from './PhotoViewer'

const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"><rect width="400" height="300"/></svg>'

async function open(source: string | Blob = new Blob([svg], { type: 'image/svg+xml' })) {
  const { navigator, services, clock } = await renderStack('The page below')
  // Has to come before `showPhoto`, so that the test's clock is in place when the viewer opens.
  services.add(Clock, () => clock)
  void showPhoto(navigator, { source, label: 'A map' })
  const photo = page.getByRole('img', { name: 'A map' })
  return { navigator, clock, photo, screen: page.getByTestId('photo') }
}
/**
 * Whole pixels, so that widths can be compared exactly.
 */
const width = (element: Element) => Math.round(element.getBoundingClientRect().width)

test('a double tap enlarges the photo and another one takes it back; a single tap closes it', async () => {
  const { navigator, clock, photo, screen } = await open()
  await expect.element(photo).toHaveAttribute('data-status', 'shown')
  const usual = width(photo.element())
  await tap(screen.element(), 2)
  await expect.poll(() => width(photo.element())).toBe(usual * 2.5)
  await drag(screen.element(), [0, 200]) // moves it
  await tap(screen.element(), 2)
  await expect.poll(() => width(photo.element())).toBe(usual)
  // Gives a late single tap time to act: the photo must still be open after the double taps and
  // the drag.
  await clock.advance(1000)
  expect(navigator.stack).toHaveLength(2)
  await tap(screen.element(), 1)
  await clock.advance(1000)
  await expect.poll(() => navigator.stack.length).toBe(1)
})

test('a swipe down closes the photo, one to the side does not', async () => {
  const { navigator, photo, screen } = await open()
  await expect.element(photo).toHaveAttribute('data-status', 'shown')
  await drag(screen.element(), [150, 0])
  expect(navigator.stack).toHaveLength(2)
  await drag(screen.element(), [0, 150])
  await expect.poll(() => navigator.stack.length).toBe(1)
})

test('a photo that cannot be read says so', async () => {
  // The type claims a PNG but the bytes are plain text, so decoding fails.
  await open(new Blob(['no photo'], { type: 'image/png' }))
  await expect.element(page.getByText('Loading error')).toBeVisible()
})
