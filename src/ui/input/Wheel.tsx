import { useLayoutEffect, useRef } from 'react'
import styles from './Wheel.module.css'

interface WheelProps {
  /** Names it for screen readers. */
  label: string
  values: readonly string[]
  /** Which of the values it shows. */
  index: number
  onIndexChange: (index: number) => void
}

/** A column of values that the finger turns until one rests in the middle. */
export function Wheel({ label, values, index, onIndexChange }: WheelProps) {
  const wheel = useRef<HTMLDivElement>(null)
  /** Two empty rows lie before the first value and after the last. */
  const rowHeight = () => (wheel.current?.scrollHeight ?? 0) / (values.length + 4)
  const turn = (to: number, behavior: ScrollBehavior) =>
    void wheel.current?.scrollTo({ top: to * rowHeight(), behavior })
  // biome-ignore lint/correctness/useExhaustiveDependencies: later the finger decides
  useLayoutEffect(() => turn(index, 'instant'), [])

  return (
    <div
      ref={wheel}
      role="spinbutton"
      aria-label={label}
      aria-valuenow={index}
      aria-valuetext={values[index]}
      aria-valuemin={0}
      aria-valuemax={values.length - 1}
      tabIndex={0}
      className={styles.wheel}
      onKeyDown={(event) => {
        const step = { ArrowUp: -1, ArrowDown: 1 }[event.key]
        if (!step) return
        event.preventDefault()
        turn(index + step, 'smooth')
      }}
      onScroll={({ currentTarget }) => {
        const now = Math.round(currentTarget.scrollTop / rowHeight())
        if (now !== index && values[now]) onIndexChange(now)
      }}
    >
      {values.map((value) => (
        <div key={value}>{value}</div>
      ))}
    </div>
  )
}
