import type { ReactNode } from 'react'
import { StatusView } from '#/ui/loading'
import styles from './StudyDaysView.module.css'

export interface StudyDaysViewProps {
  status: 'loading' | 'ready' | 'failed'
  onRetry: () => void
}

/** The place of a calendar whose days are loaded first. */
export function StudyDaysView({ status, onRetry, children }: StudyDaysViewProps & { children: ReactNode }) {
  if (status === 'ready') return children
  return (
    <div className={styles.place}>
      <StatusView status={status} onRetry={onRetry}>
        {null}
      </StatusView>
    </div>
  )
}
