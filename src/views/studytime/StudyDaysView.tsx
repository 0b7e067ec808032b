import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { StatusView } from '#/ui/list'
import { Button } from '#/ui/style'
import styles from './StudyDaysView.module.css'

export interface StudyDaysViewProps {
  status: 'loading' | 'ready' | 'failed'
  onRetry: () => void
}

/** The place of a calendar whose days are loaded first. */
export function StudyDaysView({ status, onRetry, children }: StudyDaysViewProps & { children: ReactNode }) {
  const sprintf = useSprintf()
  if (status === 'ready') return children
  return (
    <div className={styles.place}>
      {status === 'failed' ? (
        <Button variant="text" onClick={onRetry}>
          {sprintf('Load failed, click to try again.')}
        </Button>
      ) : (
        <StatusView status={status} onRetry={onRetry}>
          {null}
        </StatusView>
      )}
    </div>
  )
}
