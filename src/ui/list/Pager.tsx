import { type CSSProperties, type ReactNode, useEffect, useRef, useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { flickSpeed, useSidewaysDrag } from '#/ui/gesture'
import { HiddenButton } from './HiddenButton'
import styles from './Pager.module.css'

interface PagerProps {
  count: number
  index: number
  /** Once for each swipe, when the finger has let go. */
  onIndexChange: (index: number) => void
  /** Draws a page. Its neighbours are drawn too, so that they are there when the finger pulls them in. */
  children: (index: number) => ReactNode
  /** For pages that belong to a `TabBar`: its names. Such pages stay alive once they were drawn. */
  tabs?: readonly string[]
  /** Whether the finger may turn the pages. */
  isEnabled?: boolean
  /** Takes the height of the page in sight instead of filling its place. */
  isAsHighAsPage?: boolean
  /** Whether buttons in sight turn the pages too. Without them, a screen reader finds some here. */
  hasOwnButtons?: boolean
}

/** Pages side by side, which the finger turns one at a time. */
export function Pager(pager: PagerProps) {
  const { count, index, onIndexChange, tabs, isEnabled = true, isAsHighAsPage = false } = pager
  const needsButtons = !tabs && isEnabled && !pager.hasOwnButtons
  const sprintf = useSprintf()
  const frame = useRef<HTMLDivElement>(null)
  const track = useRef<HTMLDivElement>(null)
  /** The page under the finger. Whoever turns the page by code meanwhile has to wait. */
  const [held, setHeld] = useState<number | null>(null)
  const shown = held ?? index

  const drag = useSidewaysDrag({
    isEnabled: isEnabled && count > 1,
    onDrag({ isLast, distance, velocity }) {
      if (!track.current) return
      const next = shown - Math.sign(distance)
      const isAtEnd = next < 0 || next >= count
      // Asked before anything changes: afterwards, all pages would be laid out for the answer.
      const isFar = isLast && Math.abs(distance) > track.current.offsetWidth / 2
      track.current.toggleAttribute('data-dragged', !isLast)
      track.current.style.setProperty('--pager-pulled', `${isLast ? 0 : isAtEnd ? distance / 3 : distance}px`)
      if (!isLast) return setHeld(shown)
      setHeld(null)
      const isTurned = Math.abs(velocity) > flickSpeed ? velocity * distance > 0 : isFar
      if (isTurned && !isAtEnd) onIndexChange(next)
    },
  })

  const drawn = useRef(new Set<number>())
  if (!tabs) drawn.current.clear()
  for (const page of [shown - 1, shown, shown + 1]) drawn.current.add(page)
  const pages = [...drawn.current].filter((page) => page >= 0 && page < count)

  const last = useRef(shown)
  const isJump = Math.abs(shown - last.current) > 1
  useEffect(() => {
    last.current = shown
  }, [shown])

  useEffect(() => {
    const page = track.current?.querySelector(`:scope > [data-page="${shown}"]`)
    if (!isAsHighAsPage || !page) return
    const observer = new ResizeObserver(() => {
      if (frame.current) frame.current.style.blockSize = `${page.scrollHeight}px`
    })
    observer.observe(page)
    return () => observer.disconnect()
  }, [isAsHighAsPage, shown])

  return (
    <div {...drag()} ref={frame} className={isAsHighAsPage ? `${styles.frame} ${styles.fitting}` : styles.frame}>
      <div
        ref={track}
        className={styles.track}
        style={{ '--index': shown } as CSSProperties}
        data-jumps={isJump || undefined}
      >
        {pages.map((page) => (
          <div
            key={page}
            className={styles.page}
            style={{ insetInlineStart: `${page * 100}%` }}
            inert={page !== shown}
            data-page={page}
            {...(tabs && { role: 'tabpanel', 'aria-label': tabs[page] })}
          >
            {pager.children(page)}
          </div>
        ))}
      </div>
      {needsButtons && index > 0 && (
        <HiddenButton onClick={() => onIndexChange(index - 1)}>{sprintf('Previous')}</HiddenButton>
      )}
      {needsButtons && index < count - 1 && (
        <HiddenButton onClick={() => onIndexChange(index + 1)}>{sprintf('Next')}</HiddenButton>
      )}
    </div>
  )
}
