import { formatDuration } from '#/base/dates/formatDate'

/** How far an arrow key goes, and a step of a screen reader. */
const stepMs = 5000

interface SeekRangeProps {
  /** What a screen reader says. */
  label: string
  positionMs: number
  durationMs: number
  onSeek: (positionMs: number) => void
  className?: string
}

/** The place in a sound or film for the keyboard and screen readers, where fingers have a way of their own. */
export function SeekRange({ label, positionMs, durationMs, onSeek, className }: SeekRangeProps) {
  const percent = Math.round((positionMs / durationMs) * 100)
  return (
    <input
      type="range"
      className={className}
      aria-label={label}
      aria-valuetext={`${percent}%, ${formatDuration(positionMs)} / ${formatDuration(durationMs)}`}
      value={positionMs}
      min={positionMs % stepMs} // steps count from there, so each leads a whole one on from this place
      max={durationMs}
      step={stepMs}
      onChange={({ target }) => onSeek(target.valueAsNumber)}
    />
  )
}
