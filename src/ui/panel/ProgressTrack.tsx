import styles from './ProgressTrack.module.css'

interface ProgressTrackProps {
  value: number
  total: number
  /** For screen readers; without it they leave the track out. */
  label?: string
  /** Sets the place, and the colour of what is done as that of a text. */
  className?: string
}

/** How much is done of something that takes a while. It may stand in a button. */
export function ProgressTrack({ value, total, label, className = '' }: ProgressTrackProps) {
  const told = label
    ? { role: 'progressbar', 'aria-label': label, 'aria-valuenow': value, 'aria-valuemax': total }
    : { 'aria-hidden': true }
  return (
    <span className={`${styles.track} ${className}`} {...told}>
      <span style={{ inlineSize: `${(value / Math.max(1, total)) * 100}%` }} />
    </span>
  )
}
