import { useId, useLayoutEffect, useRef, useState } from 'react'
import styles from './TypingTrendChart.module.css'

interface TypingTrendChartProps {
  /** The oldest first; a day without a value has 0. */
  days: readonly { readonly date: string; readonly value: number }[]
  /** What the lower and the upper edge stand for. */
  min: number
  max: number
  unit?: string
}

const height = 220
const [left, top, right, bottom] = [45, 20, 15, 40]

/** Which of so many days are named under the chart. */
function getNamedDays(count: number): readonly number[] {
  if (count <= 7) return Array.from({ length: count }, (_, at) => at)
  if (count <= 15) return [0, 0.25, 0.5, 0.75].map((share) => Math.floor(count * share)).concat(count - 1)
  return [0, 1, 2, 3, 4, 5, 6, 7].map((step) => Math.min(Math.floor(count / 7) * step, count - 1))
}

/** "3/7" for the seventh of March. */
const nameDay = (date: string) => date.split('-').slice(1).map(Number).join('/')

/** A line over days. */
export function TypingTrendChart({ days, min, max, unit = '' }: TypingTrendChartProps) {
  const fill = useId()
  const frame = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => {
    if (!frame.current) return
    const observer = new ResizeObserver(([entry]) => setWidth(entry?.contentRect.width ?? 0))
    observer.observe(frame.current)
    return () => observer.disconnect()
  }, [])

  const [wide, high] = [Math.max(0, width - left - right), height - top - bottom]
  const x = (at: number) => left + (days.length > 1 ? (wide * at) / (days.length - 1) : wide / 2)
  const y = (value: number) => top + (max > min ? high - ((value - min) / (max - min)) * high : high / 2)
  const points = days.flatMap(({ date, value }, at) => (value > 0 ? [{ date, value, x: x(at), y: y(value) }] : []))
  const line = `M ${points.map((point) => `${point.x} ${point.y}`).join(' L ')}`
  // Of a narrow range, several lines round to one number: the first of them tells it.
  const labels = [0, 1, 2, 3, 4]
    .map((step) => `${Math.round(max - ((max - min) * step) / 4)}${unit}`)
    .map((label, step, all) => (label === all[step - 1] ? '' : label))
  const summary = points.map(({ date, value }) => `${nameDay(date)}: ${Math.round(value)}${unit}`).join(', ')

  return (
    <div ref={frame} className={styles.frame}>
      {width > 0 && points.length > 0 && (
        <svg role="img" aria-label={summary} width={width} height={height}>
          <linearGradient id={fill} x2="0" y2="1">
            <stop stopColor="var(--chart)" stopOpacity=".25" />
            <stop offset="1" stopColor="var(--chart)" stopOpacity=".03" />
          </linearGradient>
          {labels.map((label, step) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the lines stay where they are
            <g key={step} transform={`translate(${left} ${top + (high * step) / 4})`}>
              <path className={styles.grid} d={`M0 0h${wide}`} />
              <text x="-6" dy=".35em" textAnchor="end">
                {label}
              </text>
            </g>
          ))}
          <path className={styles.axes} d={`M${left} ${top}v${high}h${wide}`} />
          {getNamedDays(days.length).map((at) => (
            <text key={at} x={x(at)} y={top + high + 16} textAnchor="middle">
              {nameDay(days[at]?.date ?? '')}
            </text>
          ))}
          {points.length > 1 && (
            <path d={`${line} L ${left + wide} ${top + high} H ${left} Z`} fill={`url(#${fill})`} />
          )}
          <path className={styles.line} d={line} />
          {points.map((point) => (
            <circle key={point.date} className={styles.point} cx={point.x} cy={point.y} r="4" />
          ))}
        </svg>
      )}
    </div>
  )
}
