import { Spinner } from '#/ui/loading'
import styles from './BottomProgressBar.module.css'

export interface ProgressState {
  /** The share of the work that is done, from 0 to 1. */
  readonly progress: number
  readonly message: string
  /** After the message, unless it still loads. */
  readonly showPercent: boolean
  readonly isLoading: boolean
}

interface BottomProgressBarProps {
  /** Null before the first report: then nothing shows. */
  state: ProgressState | null
  /** Of the part that is still to be done; any CSS colour. */
  backgroundColor: string
}

/** How far a long piece of work has come, and what it does now. */
export function BottomProgressBar({ state, backgroundColor }: BottomProgressBarProps) {
  if (!state) return null
  const { progress, message, showPercent, isLoading } = state
  const percent = Math.trunc(progress * 100)
  return (
    <div className={styles.view}>
      <div
        role="progressbar"
        aria-label={message}
        aria-valuenow={percent}
        className={styles.track}
        style={{ background: backgroundColor }}
      >
        <div className={styles.fill} style={{ inlineSize: `${Math.min(1, progress) * 100}%` }} />
      </div>
      <p className={styles.message}>
        {message}
        {isLoading ? (
          <span className={styles.spinner}>
            <Spinner size={14} />
          </span>
        ) : (
          showPercent && <span className={styles.percent}>{`${percent}%`}</span>
        )}
      </p>
    </div>
  )
}
