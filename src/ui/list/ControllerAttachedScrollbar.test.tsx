import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { ControllerAttachedScrollbar } from './ControllerAttachedScrollbar'

test('follows its own list and no list within it', async () => {
  const controller: { current: { element: HTMLElement } | null } = { current: null }
  const screen = await render(
    <div style={{ blockSize: 200 }}>
      <ControllerAttachedScrollbar controller={controller}>
        <div
          ref={(element) => {
            controller.current = element && { element }
          }}
          style={{ blockSize: '100%', overflow: 'auto' }}
        >
          <div data-testid="inner" style={{ blockSize: 50, overflow: 'auto' }}>
            <div style={{ blockSize: 500 }} />
          </div>
          <div style={{ blockSize: 750 }} />
        </div>
      </ControllerAttachedScrollbar>
    </div>,
  )
  const list = controller.current?.element as HTMLElement
  const thumb = list.nextElementSibling as HTMLElement
  screen.getByTestId('inner').element().scrollTop = 100
  await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)))
  expect(getComputedStyle(thumb).opacity).toBe('0')

  list.scrollTop = 600
  await expect.poll(() => getComputedStyle(thumb).opacity).toBe('1')
  expect(thumb.offsetHeight).toBe(50)
  expect(thumb.getBoundingClientRect().bottom).toBe(list.getBoundingClientRect().bottom)
  await expect.poll(() => getComputedStyle(thumb).opacity).toBe('0')
})
