import { type ReactNode, type RefObject, type UIEvent, useRef } from 'react'
import styles from './ControllerAttachedScrollbar.module.css'

interface ControllerAttachedScrollbarProps {
  /** What scrolls. Lists within that one don't count. */
  controller: RefObject<HTMLElement | null>
  children: ReactNode
}

/** Shows where in a list one is, while it scrolls. It can't be dragged. */
export function ControllerAttachedScrollbar({ controller, children }: ControllerAttachedScrollbarProps) {
  const thumb = useRef<HTMLDivElement>(null)

  const follow = (event: UIEvent, isScrolling: boolean) => {
    const list = controller.current
    if (!list || event.target !== list || !thumb.current) return
    const { scrollTop, clientHeight, scrollHeight } = list
    const length = Math.max(18, clientHeight ** 2 / scrollHeight)
    const way = (clientHeight - length) * (scrollTop / (scrollHeight - clientHeight))
    // A list that starts at its lower end, as conversations do, counts from there, below 0.
    const isFromBelow = getComputedStyle(list).flexDirection === 'column-reverse'
    thumb.current.style.blockSize = `${length}px`
    thumb.current.style.translate = `0 ${isFromBelow ? way + clientHeight - length : way}px`
    thumb.current.toggleAttribute('data-scrolling', isScrolling)
  }

  return (
    <div
      className={styles.frame}
      onScrollCapture={(event) => follow(event, true)}
      onScrollEndCapture={(event) => follow(event, false)}
    >
      {children}
      <div ref={thumb} className={styles.thumb} aria-hidden />
    </div>
  )
}
