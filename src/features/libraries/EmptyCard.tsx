import type { ReactNode } from 'react'
import { Icon, type IconName } from '#/ui/icon'
import styles from './EmptyCard.module.css'

interface EmptyCardProps {
  icon: IconName
  title: string
  text: string
  /** Buttons. */
  children: ReactNode
}

/** What an empty part of a page invites to. */
export const EmptyCard = ({ icon, title, text, children }: EmptyCardProps) => (
  <div className={styles.card}>
    <span className={styles.sign}>
      <Icon name={icon} size={28} />
    </span>
    <h2>{title}</h2>
    <p>{text}</p>
    <div className={styles.buttons}>{children}</div>
  </div>
)
