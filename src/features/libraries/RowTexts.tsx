import type { ReactNode } from 'react'
import styles from './RowTexts.module.css'

interface RowTextsProps {
  name: string
  /** What it holds, in a line below. */
  children: ReactNode
}

/** The texts of a library or group in a list. */
export const RowTexts = ({ name, children }: RowTextsProps) => (
  <span className={styles.texts}>
    <bdi className={styles.name}>{name}</bdi>
    <span className={styles.facts}>{children}</span>
  </span>
)
