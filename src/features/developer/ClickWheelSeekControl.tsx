import { type PointerEvent, useRef } from 'react'
import { formatDuration } from '#/base/dates/formatDate'
import { useStore } from '#/base/react'
import { SeekRange } from '#/ui/controls'
import { type Scrubbing, Turning } from '#/ui/gesture'
import styles from './ClickWheelSeekControl.module.css'

interface ClickWheelSeekControlProps {
  /** What a screen reader says. */
  label: string
  track: { readonly durationMs: number; seek(positionMs: number): void }
  scrubbing: Scrubbing
  /** Where the sound is, or where the finger points at. */
  positionMs: number
}

const size = 96
const strokeWidth = 6
const deadZonePx = 24
const turnsForFullDuration = 3
const radius = (size - strokeWidth) / 2

/** A wheel that shows the place in a sound, and is turned to find another one. */
export function ClickWheelSeekControl({ label, track, scrubbing, positionMs }: ClickWheelSeekControlProps) {
  const isDragging = useStore(scrubbing, ({ by }) => by !== undefined)
  const turning = useRef<Turning>(undefined)
  const share = positionMs / track.durationMs
  const angle = (share - 0.25) * 2 * Math.PI

  const start = (event: PointerEvent<HTMLDivElement>) => {
    const { left, top } = event.currentTarget.getBoundingClientRect()
    turning.current = new Turning({ x: left + size / 2, y: top + size / 2 }, deadZonePx)
    if (!turning.current.follow({ x: event.clientX, y: event.clientY })) return
    event.currentTarget.setPointerCapture(event.pointerId)
    scrubbing.start('turn')
  }
  const turn = ({ clientX: x, clientY: y }: PointerEvent) => {
    if (isDragging && turning.current?.follow({ x, y })) scrubbing.move(turning.current.turns / turnsForFullDuration)
  }
  return (
    <div
      className={styles.wheel}
      data-dragging={isDragging || undefined}
      onPointerDown={start}
      onPointerMove={turn}
      onPointerUp={() => scrubbing.end()}
      onPointerCancel={() => scrubbing.cancel()}
    >
      <SeekRange
        label={label}
        className={styles.range}
        positionMs={positionMs}
        durationMs={track.durationMs}
        onSeek={(positionMs) => track.seek(positionMs)}
      />
      <svg width={size} height={size} viewBox={`${-size / 2} ${-size / 2} ${size} ${size}`} aria-hidden="true">
        <circle r={radius} strokeWidth={strokeWidth} className={styles.track} />
        <circle
          r={radius}
          strokeWidth={strokeWidth}
          className={styles.progress}
          pathLength="1"
          strokeDasharray={`${share} 1`}
          transform="rotate(-90)"
        />
        <circle r={deadZonePx} className={styles.centre} />
        <circle
          cx={radius * Math.cos(angle)}
          cy={radius * Math.sin(angle)}
          r={isDragging ? strokeWidth : 0.78 * strokeWidth}
          className={styles.knob}
        />
      </svg>
      <span aria-hidden="true">{isDragging ? formatDuration(positionMs) : `${Math.round(share * 100)}%`}</span>
    </div>
  )
}
