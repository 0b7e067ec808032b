import { useDrag } from '@use-gesture/react'
import { type CSSProperties, type ReactNode, useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { Modal } from '#/ui/page'
import { flingOf, type Pull } from './Pull'
import styles from './Sheet.module.css'

interface GrowingSheetProps {
  /** Names the sheet for screen readers. */
  label: string
  /** For a tap beside it. */
  onClose: () => void
  /** Gets the way to make the sheet as high as the screen. */
  children: (grow: () => void) => ReactNode
}

/** Shares of the screen. */
const usualHeight = 0.8
const halfWay = 0.9
/** Pixels in a millisecond. */
const flingSpeed = 0.7

/** A sheet to work in. It leaves a strip of the page in sight, or fills the screen when its handle is pulled up. */
export function GrowingSheet({ label, onClose, children }: GrowingSheetProps) {
  const sprintf = useSprintf()
  const [height, setHeight] = useState(usualHeight)
  const [isPulled, setPulled] = useState(false)
  const isHigh = height === 1

  const pull = useDrag(
    ({ first, last, tap, movement: [, y], direction: [, way], velocity: [, speed], timeStamp, memo }) => {
      if (tap) return // the click follows
      const { from, before }: { from: number; before?: Pull } = first ? { from: height } : memo
      const pulled = Math.min(1, Math.max(usualHeight, from - y / window.innerHeight))
      const fling = flingOf(before, timeStamp)
      const isGrowing = Math.abs(fling) > flingSpeed ? fling < 0 : pulled >= halfWay
      setPulled(!last)
      setHeight(last ? (isGrowing ? 1 : usualHeight) : pulled)
      return { from, before: { time: timeStamp, speed: way * speed } }
    },
    { axis: 'y', filterTaps: true, pointer: { keys: false } },
  )
  return (
    <Modal
      label={label}
      placement="bottom"
      barrierColor="var(--sheet-barrier)"
      onTapOutside={onClose}
      className={`${styles.sheet} ${isPulled ? styles.pulled : styles.growing}`}
      style={{ '--sheet-color': 'var(--dialog-background)', blockSize: `${height * 100}%` } as CSSProperties}
    >
      <button
        {...pull()}
        type="button"
        className={styles.handle}
        aria-label={sprintf(isHigh ? 'Collapse' : 'Expand')}
        onClick={() => setHeight(isHigh ? usualHeight : 1)}
      />
      {children(() => setHeight(1))}
    </Modal>
  )
}
