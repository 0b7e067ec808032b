import type { ReactNode } from 'react'
import { StatusView } from '#/ui/loading'
import styles from './StudyDaysView.module.css'

export interface StudyDaysViewProps {
  status: 'loading' | 'ready' | 'failed'
  onRetry: () => void
  /** About that of what comes, in pixels, so that nothing below it jumps. */
  height?: number
}

/** The place of a calendar whose days are loaded first. */
export function StudyDaysView({
  status,
  onRetry,
  height = 260,
  children,
}: StudyDaysViewProps & { children: ReactNode }) {
  if (status === 'ready') return children
  return (
    <div className={styles.place} style={{ minBlockSize: height }}>
      <StatusView status={status} onRetry={onRetry}>
        {null}
      </StatusView>
    </div>
  )
}
