import { useDrag } from '@use-gesture/react'
import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { Modal } from '#/ui/page'
import { GradientProgressIndicator } from './GradientProgressIndicator'
import styles from './LoadingDialog.module.css'
import { SlowHint } from './SlowHint'
import { Spinner } from './Spinner'

interface LoadingDialogProps {
  /** "ring" is the larger one, "report" has room for a text that changes. */
  look: 'spinner' | 'ring' | 'report'
  /** For a swipe from left to right. */
  onSwipe?: () => void
  /** Below the spinner: what is being done. */
  children?: ReactNode
}

export function LoadingDialog({ look, onSwipe, children }: LoadingDialogProps) {
  const sprintf = useSprintf()
  const swipe = useDrag(
    ({ last, direction: [x], velocity: [speed] }) => {
      if (last && x > 0 && speed > 0) onSwipe?.()
    },
    { enabled: Boolean(onSwipe), pointer: { keys: false } },
  )
  return (
    <div {...swipe()} className={styles.swipeArea}>
      <Modal
        label={(typeof children === 'string' && children) || sprintf('Loading...')}
        className={`${styles.box} ${styles[look]}`}
      >
        {look === 'ring' ? <GradientProgressIndicator /> : <Spinner size={32} />}
        {children === undefined ? <SlowHint /> : <p className={styles.text}>{children}</p>}
      </Modal>
    </div>
  )
}
