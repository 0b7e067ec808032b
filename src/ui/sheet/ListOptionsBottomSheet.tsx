/*
 * Renders the content of a sheet with one button per option and a closing button below. It keeps
 * no state: a tap only hands the value to onSelect, so closing the sheet after a choice is up to
 * the caller.
 */
import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { Button, Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './ListOptionsBottomSheet.module.css'

/**
 * The label is also the React key of its row, so no two options of a list may share one.
 */
export interface ListOption<Value> {
  readonly value: Value
  readonly label: string
  /** 16 pixels wide. */
  readonly icon: ReactNode
  /** For what can't be undone. */
  readonly isDestructive?: boolean
}

interface ListOptionsBottomSheetProps<Value> {
  options: readonly ListOption<Value>[]
  /**
   * Compared with ===, so an object must be the very one in the options to get the check mark.
   * When left out, no row is marked, unless an option's own value is undefined.
   */
  selected?: Value
  onSelect: (value: Value) => void
  onClose: () => void
}

/** A plain list of options with icons, and a way out below it. */
export function ListOptionsBottomSheet<Value>(properties: ListOptionsBottomSheetProps<Value>) {
  const { options, selected, onSelect, onClose } = properties
  const sprintf = useSprintf()
  return (
    <div className={styles.list}>
      <ul>
        {options.map(({ value, label, icon, isDestructive }) => (
          <li key={label}>
            <button
              type="button"
              className={`${CommonStyle.pressable} ${styles.option}`}
              aria-current={value === selected}
              data-destructive={isDestructive || undefined}
              onClick={() => onSelect(value)}
            >
              {icon}
              <span className={styles.label}>{label}</span>
              <span className={styles.check}>{value === selected && <Mark shape="check" />}</span>
            </button>
            <div className={styles.divider} />
          </li>
        ))}
      </ul>
      <Button variant="text" className={styles.close} onClick={() => onClose()}>
        {sprintf('Close')}
      </Button>
    </div>
  )
}
