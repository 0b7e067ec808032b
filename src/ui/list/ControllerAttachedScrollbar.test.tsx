/*
 * Checks the size, place and visibility of the scrollbar's thumb in a real browser, for lists that
 * count from their upper and from their lower end. Scroll events are dispatched by hand, and the
 * computed styles are read right after them.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { ControllerAttachedScrollbar } from './ControllerAttachedScrollbar'

// The view is 200 high and the content 50 + 750 = 800, so the thumb is 200² / 800 = 50 long and
// has 150 to travel over 600 of scrolling. From below, offset 0 gives 0 + 150 and -600 gives -150
// + 150 = 0.
test.each([
  ['column', 600, 150],
  ['column-reverse', 0, 150],
  ['column-reverse', -600, 0],
] as const)('in a %s, %i pixels from its start, the thumb stands at %i', async (flexDirection, offset, place) => {
  const controller: { current: HTMLElement | null } = { current: null }
  const screen = await render(
    <div style={{ blockSize: 200 }}>
      <ControllerAttachedScrollbar controller={controller}>
        <div
          ref={(element) => {
            controller.current = element
          }}
          style={{ display: 'flex', flexDirection, blockSize: '100%', overflow: 'auto' }}
        >
          <div data-testid="inner" style={{ flex: 'none', blockSize: 50, overflow: 'auto' }}>
            <div style={{ blockSize: 500 }} />
          </div>
          <div style={{ flex: 'none', blockSize: 750 }} />
        </div>
      </ControllerAttachedScrollbar>
    </div>,
  )
  const list = controller.current as HTMLElement
  const thumb = list.nextElementSibling as HTMLElement
  // The frame captures this event too, but its target isn't the controller's element, so the thumb
  // has to stay hidden.
  screen.getByTestId('inner').element().dispatchEvent(new Event('scroll'))
  expect(getComputedStyle(thumb).opacity).toBe('0')

  list.scrollTop = offset
  list.dispatchEvent(new Event('scroll'))
  expect(getComputedStyle(thumb).opacity).toBe('1')
  expect(thumb.offsetHeight).toBe(50)
  expect(thumb.getBoundingClientRect().top - list.getBoundingClientRect().top).toBe(place)
  list.dispatchEvent(new Event('scrollend'))
  await expect.poll(() => getComputedStyle(thumb).opacity).toBe('0')
})
