import { useDrag } from '@use-gesture/react'
import { useSprintf } from '#/i18n/react'
import { Modal } from '#/ui/page'
import { GradientProgressIndicator } from './GradientProgressIndicator'
import styles from './LoadingDialog.module.css'
import { Spinner } from './Spinner'

interface LoadingDialogProps {
  text?: string
  look?: 'spinner' | 'ring'
  /** For a swipe from left to right. */
  onSwipe?: () => void
}

export function LoadingDialog({ text, look = 'spinner', onSwipe }: LoadingDialogProps) {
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
        label={text || sprintf('Loading...')}
        className={look === 'ring' ? `${styles.box} ${styles.progressBox}` : styles.box}
      >
        {look === 'ring' ? <GradientProgressIndicator /> : <Spinner size={32} />}
        {text && <p>{text}</p>}
      </Modal>
    </div>
  )
}
