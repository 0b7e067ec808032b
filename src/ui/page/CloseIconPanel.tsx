import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { IconButton, Mark } from '#/ui/controls'
import { Navigator } from '#/ui/navigator'
import styles from './BackIconPanel.module.css'

interface CloseIconPanelProps {
  /** Any CSS colour. */
  color?: string
  size?: number
}

/** The cross in the app bar of pages that are closed rather than left. */
export function CloseIconPanel({ color, size }: CloseIconPanelProps) {
  const navigator = useService(Navigator)
  const sprintf = useSprintf()
  return (
    <IconButton label={sprintf('Close')} className={styles.panel} style={{ color }} onClick={() => navigator.pop()}>
      <Mark shape="close" size={size} />
    </IconButton>
  )
}
