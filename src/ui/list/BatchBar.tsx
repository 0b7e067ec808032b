/*
 * Draws two buttons side by side: one marks or unmarks everything, the other carries out the
 * action on what is marked. It keeps no state of its own, so the owner of the list holds the
 * selection, and both buttons only call back to it.
 */
import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './BatchBar.module.css'

interface BatchBarProps {
  isAllSelected: boolean
  onToggleAll: () => void
  /** What is done with the marked ones. */
  action: ReactNode
  /**
   * When false or missing, the attribute is left out altogether instead of being written as
   * "false".
   */
  isDestructive?: boolean
  /**
   * Disables the action button only; the toggle stays usable.
   */
  isEnabled: boolean
  onAction: () => void
}

/** Below a list in which things are marked. */
export function BatchBar({ isAllSelected, onToggleAll, action, isDestructive, isEnabled, onAction }: BatchBarProps) {
  const sprintf = useSprintf()
  return (
    <div className={styles.bar}>
      <button type="button" className={CommonStyle.pressable} onClick={onToggleAll}>
        {sprintf(isAllSelected ? 'Deselect All' : 'Select All')}
      </button>
      <button
        type="button"
        className={`${CommonStyle.pressable} ${styles.action}`}
        data-destructive={isDestructive || undefined}
        disabled={!isEnabled}
        onClick={onAction}
      >
        {action}
      </button>
    </div>
  )
}
