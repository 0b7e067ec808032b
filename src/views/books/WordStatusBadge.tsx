/*
 * Shows a word's learning status as a translated badge, and an unknown status as unseen.
 */
import { useSprintf } from '#/i18n/react'
import styles from './WordStatusBadge.module.css'

const labels = {
  unseen: 'learning_status.Unseen',
  reviewing: 'learning_status.Reviewing',
  done: 'learning_status.Done',
  familiar: 'learning_status.Familiar',
} as const

/**
 * Own keys only: with `in`, a status such as `toString` would pass and find no label.
 */
const isKnown = (status: string): status is keyof typeof labels => Object.hasOwn(labels, status)

/** How far the learner is with a word. */
export function WordStatusBadge({ status }: { status: string }) {
  const sprintf = useSprintf()
  const known = isKnown(status) ? status : 'unseen'
  return (
    <span className={styles.badge} data-status={known}>
      {sprintf(labels[known])}
    </span>
  )
}
