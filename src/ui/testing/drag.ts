import { cdp } from 'vitest/browser'

interface Pace {
  /** How long the finger rests before it moves. */
  holdMs?: number
  /** Of each of the eight steps. */
  stepMs?: number
}

const { setTimeout } = window // the browser's own, also where a test has stopped those of the page
const wait = (pauseMs: number) => new Promise((done) => setTimeout(done, pauseMs))

/**
 * A finger on the middle of a view, which the browser takes for a real one. The touches carry the times of an even
 * movement, so that a busy machine doesn't make it slower.
 */
function fingerOn(view: Element) {
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, window.innerWidth)
  const scale = frame.width / window.innerWidth
  const { left, top, width, height } = view.getBoundingClientRect()
  const start = Date.now()
  const send = (type: string, afterMs: number, touchPoints: object[]) =>
    cdp().send('Input.dispatchTouchEvent', { type, timestamp: (start + afterMs) / 1000, touchPoints } as never)
  const at = (right: number, down: number) => [
    { x: frame.left + (left + width / 2 + right) * scale, y: frame.top + (top + height / 2 + down) * scale },
  ]
  return {
    down: (afterMs: number) => send('touchStart', afterMs, at(0, 0)),
    move: (afterMs: number, right: number, down: number) => send('touchMove', afterMs, at(right, down)),
    up: (afterMs: number) => send('touchEnd', afterMs, []),
  }
}

/**
 * For tests: a real touch that goes from the middle of a view so far to the right and down. The browser decides as on a
 * phone what it scrolls and what the view gets to see.
 */
export async function drag(view: Element, [right, down]: [number, number], { holdMs = 0, stepMs = 20 }: Pace = {}) {
  const finger = fingerOn(view)
  await finger.down(0)
  await wait(holdMs)
  for (let step = 1; step <= 8; step++) {
    await wait(stepMs)
    await finger.move(holdMs + step * stepMs, (right * step) / 8, (down * step) / 8)
  }
  await finger.up(holdMs + 8 * stepMs + 5)
}

/** For tests: taps one place so often, 150 ms apart, whatever lies there by then. */
export async function tap(view: Element, times: number) {
  const finger = fingerOn(view)
  for (let turn = 0; turn < times; turn++) {
    await finger.down(turn * 150)
    await wait(40)
    await finger.up(turn * 150 + 40)
    await wait(110)
  }
  await wait(400) // the next finger is no second tap of this one
}
