import { useSprintf } from '#/i18n/react'
import { type LearningStatus, learningStatuses } from '#/model/learning/LearningStatus'
import styles from './WordStatusBadge.module.css'

const isKnown = (status: string): status is LearningStatus => Object.hasOwn(learningStatuses, status)

/** How far the learner is with a word. */
export function WordStatusBadge({ status }: { status: string }) {
  const sprintf = useSprintf()
  const known = isKnown(status) ? status : 'unseen'
  return (
    <span className={styles.badge} data-status={known}>
      {sprintf(learningStatuses[known])}
    </span>
  )
}
