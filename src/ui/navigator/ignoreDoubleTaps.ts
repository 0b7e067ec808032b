import type { Off } from '#/base/Store'
import type { Navigator, Route } from './Navigator'

/** Two taps belong together within this time and way, as on the phone itself. */
const togetherMs = 400
const togetherPx = 40

/** Pictures like that of "Back" have a label, other buttons a text. */
const labelOf = ({ target }: MouseEvent) => (target as Element).closest('button')?.ariaLabel

interface Tap {
  readonly event: MouseEvent
  /** What lay on top when the finger came. */
  readonly top: Route | undefined
}

/**
 * Who taps twice means one thing. When the first tap has opened or closed something, the second one would answer what has
 * come under the finger meanwhile, unread. Two quick taps on "Back" close two pages, though.
 */
export function ignoreDoubleTaps(navigator: Navigator): Off {
  const listening = new AbortController()
  let last: Tap | undefined
  const watch = (event: MouseEvent) => {
    if (event.detail === 0) return // comes from the keyboard or a screen reader
    const tap = { event, top: navigator.stack.at(-1) }
    const isSecond =
      last !== undefined &&
      event.timeStamp - last.event.timeStamp < togetherMs &&
      Math.hypot(event.clientX - last.event.clientX, event.clientY - last.event.clientY) < togetherPx
    const before = last?.top
    const hasClosedPage = before?.kind === 'page' && !navigator.stack.some(({ id }) => id === before.id)
    const label = labelOf(event)
    const isBackAgain = hasClosedPage && last !== undefined && Boolean(label) && label === labelOf(last.event)
    if (isSecond && tap.top?.id !== before?.id && !isBackAgain) {
      event.preventDefault()
      event.stopPropagation()
      last = { event, top: last?.top } // a third one belongs to them
    } else last = tap
  }
  window.addEventListener('click', watch, { capture: true, signal: listening.signal })
  return () => listening.abort()
}
