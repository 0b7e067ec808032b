import styles from './Spinner.module.css'

interface SpinnerProps {
  /** Edge length in pixels. */
  size?: number
  /** What a screen reader says; without it the spinner is hidden from it. */
  label?: string
}

const ticks = Array.from({ length: 8 }, (_, tick) => tick)

/** Work of unknown length, in the colour of the text around it. */
export function Spinner({ size = 20, label }: SpinnerProps) {
  return (
    <span
      className={styles.spinner}
      style={{ inlineSize: size, blockSize: size }}
      {...(label === undefined ? { 'aria-hidden': true } : { role: 'progressbar', 'aria-label': label })}
    >
      <svg viewBox="-10 -10 20 20" stroke="currentColor" strokeWidth="2.2" strokeLinecap="round" aria-hidden="true">
        {ticks.map((tick) => (
          <line key={tick} y1="-4.4" y2="-8.6" transform={`rotate(${tick * 45})`} opacity={0.2 + (tick / 7) * 0.8} />
        ))}
      </svg>
    </span>
  )
}
