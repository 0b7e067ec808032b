import { Button } from './Button'
import styles from './Chips.module.css'

interface ChipsProps<Value> {
  caption: string
  values: readonly Value[]
  /** Marks the one that holds. Without it the chips only give their value away. */
  chosen?: Value
  label?: (value: Value) => string
  isDisabled?: boolean
  onChoose: (value: Value) => void
}

/** A few values to choose from. */
export function Chips<Value extends string | number>(chips: ChipsProps<Value>) {
  const { caption, values, chosen, label = String, isDisabled, onChoose } = chips
  return (
    <fieldset className={styles.chips} disabled={isDisabled}>
      <legend>{caption}</legend>
      {values.map((value) => (
        <Button
          key={value}
          variant="outlined"
          className={styles.chip}
          aria-pressed={'chosen' in chips ? value === chosen : undefined}
          onClick={() => onChoose(value)}
        >
          <bdi>{label(value)}</bdi>
        </Button>
      ))}
    </fieldset>
  )
}
