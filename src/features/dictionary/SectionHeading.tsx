import type { ReactNode } from 'react'
import styles from './SectionHeading.module.css'

interface SectionHeadingProps {
  title: string
  /** At the end of the line: what can be done with the section. */
  children?: ReactNode
}

export function SectionHeading({ title, children }: SectionHeadingProps) {
  return (
    <div className={styles.line}>
      <h2 className={styles.title}>{title}</h2>
      {children}
    </div>
  )
}
