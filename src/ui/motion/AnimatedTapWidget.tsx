import { type ReactNode, useRef } from 'react'
import styles from './AnimatedTapWidget.module.css'
import { animate } from './animate'

interface AnimatedTapWidgetProps {
  enabled?: boolean
  /** The button, which does the work. */
  children: ReactNode
}

const halfMs = 150

/** Shrinks a button for a moment as soon as a finger touches it. */
export function AnimatedTapWidget({ enabled = true, children }: AnimatedTapWidgetProps) {
  const animation = useRef<Animation>(null)

  const handleTap = (element: HTMLElement) => {
    if (!enabled) return
    animation.current = animate(element, { scale: [1, 0.85, 1], easing: 'ease-in-out' }, halfMs * 2)
  }
  /** The finger scrolls: back from where it is. */
  const turnBack = () => {
    const time = Number(animation.current?.currentTime ?? 0)
    if (animation.current && time < halfMs) animation.current.currentTime = 2 * halfMs - time
  }
  return (
    <div className={styles.widget} onPointerDown={(event) => handleTap(event.currentTarget)} onPointerCancel={turnBack}>
      {children}
    </div>
  )
}
