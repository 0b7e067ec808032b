/**
 * Safari lets an element sound by itself only after it was loaded or played in a tap. So the first tap does that for every
 * element that is to sound later, when nobody has just tapped.
 */
export function openInTap(element: HTMLMediaElement) {
  const open = () => {
    if (!element.paused) return
    if (!element.src) return element.load()
    element.play().catch(() => {}) // it is paused at once
    element.pause()
  }
  addEventListener('click', open, { capture: true, once: true })
}
