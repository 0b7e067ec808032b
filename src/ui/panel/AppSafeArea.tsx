import type { ReactNode } from 'react'
import styles from './AppSafeArea.module.css'

interface AppSafeAreaProps {
  /** Keeps clear of the status bar too. */
  top?: boolean
  children: ReactNode
}

/** Keeps its content clear of the screen's rounded edges and the system's bar, or 10 pixels from the lower edge. */
export function AppSafeArea({ top = false, children }: AppSafeAreaProps) {
  return <div className={top ? `${styles.area} ${styles.top}` : styles.area}>{children}</div>
}
