import { Slider } from '#/ui/controls'
import styles from './SliderOption.module.css'

interface SliderOptionProps {
  /** Without it, `valueText` says what it is, too. */
  title?: string
  /** Stands at the end of the title row. */
  valueText: string
  /** Stands over the thumb while it is dragged. */
  label: string
  value: number
  min?: number
  max: number
  /** How many equal steps lie between the smallest and the greatest value. */
  divisions: number
  /** Heads its panel, in larger letters. */
  isMajor?: boolean
  onChange: (value: number) => void
}

export function SliderOption({ title, valueText, label, isMajor, onChange, ...range }: SliderOptionProps) {
  return (
    <div>
      <div className={styles.texts}>
        {title && <span className={isMajor ? styles.major : undefined}>{title}</span>}
        <span className={styles.value}>{valueText}</span>
      </div>
      <Slider
        {...range}
        label={title ?? valueText}
        valueText={label}
        onChange={(value) => onChange(Number(value.toFixed(2)))}
      />
    </div>
  )
}
