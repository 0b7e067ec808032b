import type { ReactNode } from 'react'
import styles from './EmptyCard.module.css'

interface EmptyCardProps {
  /** 28 pixels wide. */
  icon: ReactNode
  title: string
  text: string
  /** Buttons. */
  children?: ReactNode
}

/** What an empty part of a page invites to. A page without anything else has an `EmptyView`. */
export const EmptyCard = ({ icon, title, text, children }: EmptyCardProps) => (
  <div className={styles.card}>
    <span className={styles.sign}>{icon}</span>
    <h2>{title}</h2>
    <p>{text}</p>
    {children && <div className={styles.buttons}>{children}</div>}
  </div>
)
