import { createContext, type ReactNode, use, useEffect, useState } from 'react'
import { Clock } from '#/base/Clock'
import { useService } from '#/base/react'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './ActionButtons.module.css'

/** Whether the learner works with a keyboard: the buttons then name their keys. */
export const KeyHints = createContext(false)

/** The second tap of a double tap must not answer what the first one has brought under the finger. */
const restMs = 300

/** A row of answers. Another question needs another `key`. */
export function ActionButtons({ children }: { children: ReactNode }) {
  const clock = useService(Clock)
  const [isReady, setReady] = useState(false)
  useEffect(() => clock.after(restMs, () => setReady(true)), [clock])
  return (
    <fieldset
      className={styles.row}
      aria-disabled={!isReady}
      onClickCapture={(event) => !isReady && event.stopPropagation()}
    >
      {children}
    </fieldset>
  )
}

interface ActionButtonProps {
  label: string
  /** What the answer means. */
  tone: 'good' | 'fair' | 'bad'
  keys?: string
  onClick: () => void
}

export function ActionButton({ label, tone, keys, onClick }: ActionButtonProps) {
  const hasHint = use(KeyHints)
  return (
    <button type="button" className={`${CommonStyle.pressable} ${styles.button}`} data-tone={tone} onClick={onClick}>
      {label}
      {hasHint && keys && (
        <span className={styles.keys} dir="ltr" aria-hidden="true">
          {keys}
        </span>
      )}
    </button>
  )
}
