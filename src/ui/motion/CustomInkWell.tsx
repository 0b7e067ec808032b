import type { CSSProperties, PointerEvent, ReactNode } from 'react'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './CustomInkWell.module.css'

interface CustomInkWellProps {
  onTap: () => void
  padding?: CSSProperties['padding']
  radius?: number
  children: ReactNode
}

/** A touchable area that answers with a ripple from under the finger. */
export function CustomInkWell({ onTap, padding = '0 10px', radius = 12, children }: CustomInkWellProps) {
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.inkWell}`}
      style={{ padding, borderRadius: radius }}
      onPointerDown={ripple}
      onClick={onTap}
    >
      {children}
    </button>
  )
}

/** Starts with the touch. When the finger turns out to scroll, the ripple is gone before anybody has seen it. */
function ripple({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>) {
  const { left, top, width, height } = currentTarget.getBoundingClientRect()
  const [x, y] = [clientX - left, clientY - top]
  const radius = Math.hypot(Math.max(x, width - x), Math.max(y, height - y))
  const animation = currentTarget.animate(
    {
      opacity: [0.12, 0.12, 0],
      clipPath: [
        `circle(0 at ${x}px ${y}px)`,
        `circle(${radius}px at ${x}px ${y}px)`,
        `circle(${radius}px at ${x}px ${y}px)`,
      ],
    },
    { duration: 450, easing: 'ease-out', pseudoElement: '::before' },
  )
  currentTarget.addEventListener('pointercancel', () => animation.cancel(), { once: true })
}
