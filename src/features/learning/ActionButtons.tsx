import { createContext, type ReactNode, use } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './ActionButtons.module.css'
import { Answers } from './Answers'

/** Whether the learner works with a keyboard: the buttons then name their keys. */
export const KeyHints = createContext(false)

/** A row of answers. */
export const ActionButtons = ({ children }: { children: ReactNode }) => (
  <Answers className={styles.row}>{children}</Answers>
)

interface ActionButtonProps {
  label: string
  /** What the answer means; "next" goes on. */
  tone: 'good' | 'fair' | 'bad' | 'next'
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
