import { useDrag } from '@use-gesture/react'
import { type CSSProperties, type ReactNode, useRef } from 'react'
import { Modal } from '#/ui/page'
import { keepsPull } from './keepsPull'
import { flingOf, type Pull } from './Pull'
import styles from './Sheet.module.css'

interface SheetProps {
  /** Names the sheet for screen readers. */
  label: string
  backgroundColor?: string
  barrierColor?: string
  /** For a tap beside it and for pulling it down. */
  onClose: () => void
  className?: string
  children: ReactNode
}

/** Pixels in a millisecond; a slower pull closes the sheet from half its height on. */
const flingSpeed = 0.4

/** The panel that comes up from the lower edge, follows the finger and leaves when it is pulled down. */
export function Sheet({ label, backgroundColor, barrierColor, onClose, className = '', children }: SheetProps) {
  const layer = useRef<HTMLDivElement>(null)

  useDrag(
    ({ event, first, last, movement: [, y], direction: [, way], velocity: [, speed], timeStamp, memo, ...gesture }) => {
      const sheet = layer.current?.querySelector('[role="dialog"]')
      if (!layer.current || !sheet || gesture.canceled) return
      if (first && (y < 0 || keepsPull(event, sheet))) return gesture.cancel()
      if (event.cancelable) event.preventDefault() // the finger pulls now, and scrolls nothing

      const pulled = Math.max(0, y) / sheet.clientHeight
      const isClosing = last && (flingOf(memo, timeStamp) > flingSpeed || pulled > 0.5)
      layer.current.toggleAttribute('data-pulling', !last)
      layer.current.style.setProperty('--pulled', last && !isClosing ? '0' : String(pulled))
      if (isClosing) onClose()
      return { time: timeStamp, speed: way * speed } satisfies Pull
    },
    {
      target: layer,
      axis: 'y',
      pointer: { touch: true, capture: false, keys: false },
      eventOptions: { passive: false },
    },
  )

  return (
    <div ref={layer} className={styles.layer} style={{ '--sheet-color': backgroundColor } as CSSProperties}>
      <Modal
        label={label}
        placement="bottom"
        barrierColor={barrierColor}
        onTapOutside={onClose}
        className={`${styles.sheet} ${className}`}
      >
        {children}
      </Modal>
    </div>
  )
}
