import { Mark } from '#/ui/style'
import CommonStyle from '#/ui/style/common.module.css'
import styles from './ChoiceRow.module.css'

interface ChoiceRowProps {
  title: string
  isSelected: boolean
  isDisabled?: boolean
  onSelect: () => void
}

/** One of several choices; the one that holds is marked and can't be chosen again. */
export function ChoiceRow({ title, isSelected, isDisabled = false, onSelect }: ChoiceRowProps) {
  return (
    <button
      type="button"
      className={`${CommonStyle.pressable} ${styles.row}`}
      aria-pressed={isSelected}
      disabled={isDisabled}
      onClick={() => isSelected || onSelect()}
    >
      {title}
      {isSelected && <Mark shape="check" />}
    </button>
  )
}
