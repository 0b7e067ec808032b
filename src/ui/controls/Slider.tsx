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
  /** How many equal steps lie between the smallest and the greatest value; without it any value can be had. */
  divisions?: number
  onChange: (value: number) => void
}

export function Slider({ label, valueText, value, min = 0, max, divisions, onChange }: SliderProps) {
  const share = max > min ? Math.min(1, Math.max(0, (value - min) / (max - min))) : 0
  return (
    <span className={styles.slider} style={{ '--share': share } as CSSProperties}>
      <input
        type="range"
        className={styles.input}
        aria-label={label}
        aria-valuetext={valueText ?? String(value)}
        // Counted in steps: as fractions they can add up to more than the whole, and the last one is out of reach.
        value={share * (divisions ?? 1)}
        max={divisions ?? 1}
        step={divisions ? 1 : 'any'}
        onChange={(event) => onChange(min + (event.target.valueAsNumber * (max - min)) / (divisions ?? 1))}
      />
      {valueText && (
        <span className={styles.value} aria-hidden="true">
          <span className={styles.bubble}>{valueText}</span>
        </span>
      )}
    </span>
  )
}
