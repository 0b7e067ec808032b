import type { CSSProperties } from 'react'
import styles from './Slider.module.css'

interface SliderProps {
  /** Names it for screen readers. */
  label: string
  /** The value as text: over the thumb while it is dragged, and for screen readers. */
  valueText?: string
  value: number
  min?: number
  max: number
  /** The distance between two values; any value without it. */
  step?: number
  onChange: (value: number) => void
}

export function Slider({ label, valueText, value, min = 0, max, step, onChange }: SliderProps) {
  const share = max > min ? Math.min(1, Math.max(0, (value - min) / (max - min))) : 0
  return (
    <span className={styles.slider} style={{ '--share': share } as CSSProperties}>
      <input
        type="range"
        className={styles.input}
        aria-label={label}
        aria-valuetext={valueText}
        value={value}
        min={min}
        max={max}
        step={step ?? 'any'}
        onChange={(event) => onChange(event.target.valueAsNumber)}
      />
      {valueText && (
        <span className={styles.value} aria-hidden="true">
          <span className={styles.bubble}>{valueText}</span>
        </span>
      )}
    </span>
  )
}
