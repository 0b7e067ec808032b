/*
 * Follows one lasting surface while pages and a popup open and close, measuring where it lies
 * after each step. The positions are polled, since a change of routes reaches the layout only
 * after the views have drawn again.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ServicesContext } from '#/base/react'
import { renderStack } from '#/ui/testing/renderStack'
import { LastingSurface, Visual } from './VisualLayer'

const place = (top: number) => (
  <div style={{ position: 'absolute', top, insetInline: 0, blockSize: 100 }}>
    <Visual of="film">
      <button type="button">{`Turn at ${top}`}</button>
    </Visual>
  </div>
)

test('a film that plays on is seen in the page on top that has a place for it, and unseen without one', async () => {
  const { services, navigator } = await renderStack('Home')
  // Rendered apart from the pages but with the same services, so the film and the places that
  // pages lay for it meet in one `Stage`.
  await render(
    <ServicesContext value={services}>
      <LastingSurface id="film">
        <canvas data-testid="film" style={{ inlineSize: '100%', blockSize: '100%' }} />
      </LastingSurface>
    </ServicesContext>,
  )
  const film = page.getByTestId('film').element()
  // The film fills its surface, so the parent's box tells the place: top and height in pixels.
  const box = () => {
    const { top, height } = (film.parentElement as Element).getBoundingClientRect()
    return [Math.round(top), Math.round(height)]
  }
  // 'Home' has no place for the film, so its surface shrinks to one pixel.
  await expect.poll(box).toEqual([0, 1])
  const first = navigator.open({ content: place(50) })
  await expect.poll(box).toEqual([50, 100])
  const second = navigator.open({ content: place(200) })
  await expect.poll(box).toEqual([200, 100])
  // The point at 205 lies within the second place, from 200 to 300, and has to hit the button
  // there, not the film under it.
  await expect.poll(() => document.elementFromPoint(5, 205)?.textContent).toBe('Turn at 200')

  // A page hides all routes below it, so their places don't count while it is open.
  const other = navigator.open({ content: 'No film here' })
  await expect.poll(box).toEqual([0, 1])
  other.close()
  second.close()
  await expect.poll(box).toEqual([50, 100])
  // A popup leaves the page under it in sight: the film keeps its place but turns inert, as its
  // page is no longer on top.
  const dialog = navigator.open({ kind: 'popup', content: 'A question' })
  await expect.poll(() => film.closest('[inert]')).not.toBeNull()
  expect(box()).toEqual([50, 100])
  dialog.close()
  first.close()
  await expect.poll(box).toEqual([0, 1])
  expect(film.isConnected).toBe(true) // the very same one
})
