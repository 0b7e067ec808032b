import type { FollowedText } from './TextFollower'

/** Of a row, so that it counts as seen. */
const visiblePx = 4

/** The list of sentences as the browser has laid it out. Its rows are its only list items. */
export function followSentences(scroller: { readonly current: HTMLElement | null }): FollowedText {
  const rowAt = (index: number) => scroller.current?.querySelectorAll<HTMLElement>(':scope li')[index]
  /** What is heard ends in the middle, and what comes is below. */
  const scrollTo = (index: number) => {
    const row = rowAt(index)
    if (!row || !scroller.current) return
    const end = row.offsetTop + row.offsetHeight - scroller.current.clientHeight / 2
    const isCalm = matchMedia('(prefers-reduced-motion: reduce)').matches
    scroller.current.scrollTo({ top: Math.min(end, row.offsetTop), behavior: isCalm ? 'instant' : 'smooth' })
  }
  let frame = 0
  return {
    /** In the next frame, for which the browser lays the text out anyway. */
    scrollTo(index) {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(() => scrollTo(index))
    },
    isOutOfView(index) {
      const row = rowAt(index)?.getBoundingClientRect()
      const list = scroller.current?.getBoundingClientRect()
      return (
        row !== undefined &&
        list !== undefined &&
        (row.bottom <= list.top + visiblePx || row.top >= list.bottom - visiblePx)
      )
    },
  }
}
