import { useSprintf } from '#/i18n/react'
import { IconButton } from '#/ui/controls'
import { Arrow } from '#/ui/icon'
import styles from './MonthNavigator.module.css'

interface MonthNavigatorProps {
  /** The months in sight, such as "2027-01". */
  label: string
  canGoBack: boolean
  canGoOn: boolean
  /** One month back (-1) or on (1). */
  onMove: (step: -1 | 1) => void
}

/** Heads a calendar whose months the learner turns. */
export function MonthNavigator({ label, canGoBack, canGoOn, onMove }: MonthNavigatorProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.navigator}>
      <IconButton label={sprintf('Previous month')} disabled={!canGoBack} onClick={() => onMove(-1)}>
        <Arrow isBack />
      </IconButton>
      <span aria-live="polite">{label}</span>
      <IconButton label={sprintf('Next month')} disabled={!canGoOn} onClick={() => onMove(1)}>
        <Arrow />
      </IconButton>
    </div>
  )
}
