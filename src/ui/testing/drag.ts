import { cdp } from 'vitest/browser'

interface Pace {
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
export async function drag(view: Element, [right, down]: [number, number], { holdMs = 0, stepMs = 20 }: Pace = {}) {
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, window.innerWidth)
  const scale = frame.width / window.innerWidth
  const { left, top, width, height } = view.getBoundingClientRect()
  const start = Date.now()

  // The touches carry the times of an even movement, so that a busy machine doesn't make it slower.
  const send = (type: string, afterMs: number, share?: number) => {
    const at = (offset: number, middle: number, way: number) => offset + (middle + way * (share ?? 1)) * scale
    const point = { x: at(frame.left, left + width / 2, right), y: at(frame.top, top + height / 2, down) }
    const touch = { type, timestamp: (start + afterMs) / 1000, touchPoints: share === undefined ? [] : [point] }
    return cdp().send('Input.dispatchTouchEvent', touch as never)
  }
  await send('touchStart', 0, 0)
  await wait(holdMs)
  for (let step = 1; step <= 8; step++) {
    await wait(stepMs)
    await send('touchMove', holdMs + step * stepMs, step / 8)
  }
  await send('touchEnd', holdMs + 8 * stepMs + 5)
}
