import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { IconButton } from '#/ui/controls'
import { AssetIcon } from '#/ui/icon'
import { Navigator } from '#/ui/navigator'
import styles from './BackIconPanel.module.css'

interface BackIconPanelProps {
  /** Any CSS colour; the colour of titles without it. */
  color?: string
  /** Instead of closing the page. */
  onClick?: () => void
}

/** The back button of app bars. */
export function BackIconPanel({ color = 'var(--primary-text)', onClick }: BackIconPanelProps) {
  const navigator = useService(Navigator)
  const sprintf = useSprintf()
  return (
    <IconButton label={sprintf('Back')} className={styles.panel} onClick={onClick ?? (() => navigator.pop())}>
      <AssetIcon name="ic_back_color" tint={color} className={styles.picture} />
    </IconButton>
  )
}
