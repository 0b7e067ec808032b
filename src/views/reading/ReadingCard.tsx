import type { ReactNode } from 'react'
import styles from './ReadingCard.module.css'
import { SettingsCapsule, type SettingsCapsuleProps } from './SettingsCapsule'

interface ReadingCardProps extends SettingsCapsuleProps {
  label?: string
  /** The place in the list. */
  indexText: string
  /** What fills the card, and what may stand below it. */
  children: ReactNode
}

/** One of the cards that turn as a player reads. */
export const ReadingCard = ({ label, indexText, children, ...capsule }: ReadingCardProps) => (
  <article className={styles.card} aria-label={label}>
    <div className={styles.head}>
      <bdi className={styles.index}>{indexText}</bdi>
      <SettingsCapsule {...capsule} />
    </div>
    {children}
  </article>
)
