import type { ReactNode } from 'react'
import styles from './DialogPanel.module.css'

/** The card in which the rows of a settings dialog stand: `SwitchOption`, `SliderOption` and others. */
export function DialogPanel({ children }: { children: ReactNode }) {
  return <div className={styles.panel}>{children}</div>
}
