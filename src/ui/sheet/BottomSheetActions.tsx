import { useSprintf } from '#/i18n/react'
import { Button } from '#/ui/style'
import styles from './BottomSheetActions.module.css'

interface BottomSheetActionsProps {
  onCancel: () => void
  onConfirm: () => void
}

/** Ends a sheet in which something is chosen. */
export function BottomSheetActions({ onCancel, onConfirm }: BottomSheetActionsProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.actions}>
      <Button variant="outlined" onClick={onCancel}>
        {sprintf('Cancel')}
      </Button>
      <Button variant="positive" onClick={onConfirm}>
        {sprintf('Confirm')}
      </Button>
    </div>
  )
}
