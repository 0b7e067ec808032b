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

/** A column of values that the finger turns until one rests in the middle. Another `index` turns it there. */
export function Wheel({ label, values, index, onIndexChange }: WheelProps) {
  const wheel = useRef<HTMLDivElement>(null)
  /** Two empty rows lie before the first value and after the last. */
  const rowHeight = () => (wheel.current?.scrollHeight ?? 0) / (values.length + 4)
  const turn = (to: number, behavior: ScrollBehavior) =>
    void wheel.current?.scrollTo({ top: to * rowHeight(), behavior })
  /** What it has told last, or was told to show. */
  const known = useRef<number>(undefined)
  /** Where it was told to go. What it passes on the way isn't chosen. */
  const goal = useRef<number>(undefined)
  const release = () => {
    goal.current = undefined
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another value moves it
  useLayoutEffect(() => {
    if (index === known.current) return
    const isFirst = known.current === undefined
    known.current = goal.current = index
    turn(index, isFirst ? 'instant' : 'smooth')
  }, [index])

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
        release()
        turn(index + step, 'smooth')
      }}
      onPointerDown={release}
      onWheel={release}
      onScroll={({ currentTarget }) => {
        const now = Math.round(currentTarget.scrollTop / rowHeight())
        if (now === goal.current) release()
        if (goal.current !== undefined || now === known.current || !values[now]) return
        known.current = now
        onIndexChange(now)
      }}
    >
      {values.map((value, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two rows may read the same, and none moves
        <div key={position}>{value}</div>
      ))}
    </div>
  )
}
