import type { ComponentProps } from 'react'
import { StatusView } from '#/ui/list'
import styles from './PatientStatusView.module.css'

/** A `StatusView` whose spinner doesn't flash up when the content is there in a moment, as it nearly always is. */
export const PatientStatusView = (view: ComponentProps<typeof StatusView>) =>
  view.status === 'loading' ? (
    <div className={styles.waiting}>
      <StatusView {...view} />
    </div>
  ) : (
    <StatusView {...view} />
  )
