import type { ReactNode } from 'react'
import styles from './ActivityHeaderBackground.module.css'

/** A green gradient with two soft circles, behind the top of a page. */
export function ActivityHeaderBackground({ children }: { children?: ReactNode }) {
  return <div className={styles.background}>{children}</div>
}
