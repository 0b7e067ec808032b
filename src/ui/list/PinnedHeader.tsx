import type { ReactNode } from 'react'
import styles from './PinnedHeader.module.css'

interface PinnedHeaderProps {
  /** In pixels; a large text makes it higher. */
  height: number
  children: ReactNode
}

/** Stays at the top while its list scrolls on below, and only then has a background. */
export function PinnedHeader({ height, children }: PinnedHeaderProps) {
  return (
    <div className={styles.header} style={{ minBlockSize: height }}>
      <div className={styles.content}>{children}</div>
    </div>
  )
}
