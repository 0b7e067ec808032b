import { type CSSProperties, type PointerEvent, type ReactNode, useRef } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import { animate } from './animate'
import styles from './CustomInkWell.module.css'

interface CustomInkWellProps {
  onTap: () => void
  padding?: CSSProperties['padding']
  radius?: number
  children: ReactNode
}

/** A touchable area that answers with a ripple from under the finger. */
export function CustomInkWell({ onTap, padding = '0 10px', radius = 12, children }: CustomInkWellProps) {
  const animation = useRef<Animation>(null)
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.inkWell}`}
      style={{ padding, borderRadius: radius }}
      onPointerDown={(event) => {
        animation.current = ripple(event)
      }}
      // The finger scrolls.
      onPointerCancel={() => animation.current?.cancel()}
      onClick={onTap}
    >
      {children}
    </button>
  )
}

function ripple({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>) {
  const { left, top, width, height } = currentTarget.getBoundingClientRect()
  const [x, y] = [clientX - left, clientY - top]
  const radius = Math.hypot(Math.max(x, width - x), Math.max(y, height - y))
  const [point, all] = [`circle(0 at ${x}px ${y}px)`, `circle(${radius}px at ${x}px ${y}px)`]
  return animate(
    currentTarget,
    { opacity: [0, 0.07, 0], clipPath: [point, all, all] },
    { duration: 450, easing: 'ease-out', pseudoElement: '::before' },
  )
}
