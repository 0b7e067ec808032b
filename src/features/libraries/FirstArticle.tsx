import type { ReactNode } from 'react'
import { useSprintf } from '#/i18n/react'
import { Icon } from '#/ui/icon'
import styles from './FirstArticle.module.css'

/** What an empty library or group of the learner's own invites to; its buttons are the children. */
export function FirstArticle({ text, children }: { text: string; children: ReactNode }) {
  const sprintf = useSprintf()
  return (
    <div className={styles.card}>
      <span className={styles.sign}>
        <Icon name="articleCount" size={28} />
      </span>
      <h2>{sprintf('Add Your First Article')}</h2>
      <p>{text}</p>
      <div className={styles.buttons}>{children}</div>
    </div>
  )
}
