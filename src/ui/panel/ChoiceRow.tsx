import { Mark } from '#/ui/controls'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './ChoiceRow.module.css'

interface ChoiceRowProps {
  title: string
  /** A second line. */
  subtitle?: string
  isSelected: boolean
  isDisabled?: boolean
  onSelect: () => void
}

/** One of several choices; the one that holds is marked and can't be chosen again. */
export function ChoiceRow({ title, subtitle, isSelected, isDisabled = false, onSelect }: ChoiceRowProps) {
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.row}`}
      aria-pressed={isSelected}
      disabled={isDisabled}
      onClick={() => isSelected || onSelect()}
    >
      <span>
        {title}
        {subtitle && <small>{subtitle}</small>}
      </span>
      {isSelected && <Mark shape="check" />}
    </button>
  )
}
