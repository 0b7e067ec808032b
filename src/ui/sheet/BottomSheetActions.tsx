import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/controls'
import styles from './BottomSheetActions.module.css'

interface BottomSheetActionsProps {
  onCancel: () => void
  /** Without it, the form around it is submitted. */
  onConfirm?: () => void
  confirmText?: string
  isEnabled?: boolean
  /** While it is being done, nobody can call it off. */
  isBusy?: boolean
}

/** Ends a sheet in which something is chosen or written. */
export function BottomSheetActions({ onCancel, onConfirm, isEnabled = true, ...confirm }: BottomSheetActionsProps) {
  const sprintf = useSprintf()
  const { confirmText = sprintf('Confirm'), isBusy } = confirm
  return (
    <div className={styles.actions}>
      <Button variant="outlined" disabled={isBusy} onClick={() => onCancel()}>
        {sprintf('Cancel')}
      </Button>
      <Button
        variant="positive"
        type={onConfirm ? 'button' : 'submit'}
        disabled={!isEnabled}
        isBusy={isBusy}
        onClick={onConfirm}
      >
        {confirmText}
      </Button>
    </div>
  )
}
