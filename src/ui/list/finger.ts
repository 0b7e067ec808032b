import { cdp } from 'vitest/browser'

interface Way {
  /** How long the finger rests before it moves. */
  holdMs?: number
  /** Of each of the eight steps. */
  stepMs?: number
}

const wait = (pauseMs: number) => new Promise((done) => setTimeout(done, pauseMs))

/**
 * For tests: a real touch that goes from the middle of a view so far to the right and down. The browser decides as on a
 * phone what it scrolls and what the view gets to see.
 */
export async function drag(view: Element, [right, down]: [number, number], { holdMs = 0, stepMs = 20 }: Way = {}) {
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, window.innerWidth)
  const scale = frame.width / window.innerWidth
  const { left, top, width, height } = view.getBoundingClientRect()
  const send = (type: string, share: number) =>
    cdp().send('Input.dispatchTouchEvent', {
      type,
      touchPoints:
        type === 'touchEnd'
          ? []
          : [
              {
                x: frame.left + (left + width / 2 + right * share) * scale,
                y: frame.top + (top + height / 2 + down * share) * scale,
              },
            ],
    } as never)

  await send('touchStart', 0)
  await wait(holdMs)
  for (let step = 1; step <= 8; step++) {
    await wait(stepMs)
    await send('touchMove', step / 8)
  }
  await send('touchEnd', 1)
}
