import type { CSSProperties, ReactNode } from 'react'
import { Button } from '#/ui/controls'
import { Modal } from '#/ui/page'
import card from './dialogCard.module.css'
import styles from './NoticeDialog.module.css'

export interface Notice {
  title?: string
  /** A text, or a view. */
  message?: ReactNode
  messageTextAlign?: 'center' | 'start'
  positiveText: string
  /** Without it there is only the positive button. */
  negativeText?: string
  /** Marks that the positive button deletes something. */
  isDestructive?: boolean
  /** A tap beside it closes nothing. */
  needsAnswer?: boolean
  /** In pixels at the phone's normal text size. */
  maxWidth?: number
}

interface NoticeDialogProps extends Notice {
  /** True for the positive button. */
  onAnswer: (isConfirmed: boolean) => void
}

export function NoticeDialog({ title, message, positiveText, negativeText, onAnswer, ...look }: NoticeDialogProps) {
  return (
    <Modal
      label={title ?? (typeof message === 'string' ? message : positiveText)}
      barrierColor="var(--dialog-barrier)"
      onTapOutside={() => look.needsAnswer || onAnswer(false)}
      className={`${card.card} ${styles.notice}`}
      style={{ '--max-width': `${(look.maxWidth ?? 320) / 16}rem` } as CSSProperties}
    >
      {title && <h2 className={styles.title}>{title}</h2>}
      {message && (
        <div className={styles.message} data-align={look.messageTextAlign ?? 'center'}>
          {message}
        </div>
      )}
      <div className={styles.buttons}>
        {negativeText && (
          <Button variant="outlined" className={card.button} onClick={() => onAnswer(false)}>
            {negativeText}
          </Button>
        )}
        <Button
          variant={look.isDestructive ? 'destructive' : 'positive'}
          className={card.button}
          onClick={() => onAnswer(true)}
        >
          {positiveText}
        </Button>
      </div>
    </Modal>
  )
}
