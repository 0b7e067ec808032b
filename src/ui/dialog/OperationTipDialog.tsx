/*
 * Lays a titled tip with a picture, a message and two buttons into a modal and hands the learner's
 * choice to `onAction`. A tap beside the dialog counts as taking note, just like the main button;
 * the text button alone yields 'neverShow'. The component keeps no state: it neither closes itself
 * nor remembers the answer, so whoever renders it has to do both in `onAction`.
 */
import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import { Icon } from '#/ui/icon'
import { Modal } from '#/ui/page'
import card from './dialogCard.module.css'
import styles from './OperationTipDialog.module.css'

/** What the learner chose: took note, or doesn't want to be told again. */
export type OperationTipAction = 'acknowledge' | 'neverShow'

export interface OperationTip {
  title: string
  message: string
  /** 34 pixels wide; a light bulb without it. */
  icon?: ReactNode
  /**
   * A CSS colour for what lies behind the dialog; `var(--tip-barrier)` without it.
   */
  barrierColor?: string
}

interface OperationTipDialogProps extends OperationTip {
  onAction: (action: OperationTipAction) => void
}

/** Explains a gesture or a control once. */
export function OperationTipDialog({ title, message, icon, barrierColor, onAction }: OperationTipDialogProps) {
  const sprintf = useSprintf()
  return (
    <Modal
      label={title}
      barrierColor={barrierColor ?? 'var(--tip-barrier)'}
      onTapOutside={() => onAction('acknowledge')}
      className={`${card.card} ${styles.tip}`}
    >
      <div className={styles.icon}>{icon ?? <Icon name="articleKnowledge" size={34} />}</div>
      <h2 className={styles.title}>{title}</h2>
      <p className={styles.message}>{message}</p>
      <Button
        variant="positive"
        className={`${card.button} ${styles.acknowledge}`}
        onClick={() => onAction('acknowledge')}
      >
        {sprintf('Got it')}
      </Button>
      <Button variant="text" className={styles.neverShow} onClick={() => onAction('neverShow')}>
        {sprintf("Don't remind me again")}
      </Button>
    </Modal>
  )
}
