import type { CSSProperties, ReactNode } from 'react'
import styles from './GroupPanel.module.css'

interface GroupPanelProps {
  children: ReactNode
  padding?: CSSProperties['padding']
  /** Any CSS colour. */
  color?: string
  radius?: number
}

/** The rounded card that holds the rows of a group. */
export function GroupPanel({ children, padding = '15px 0', color = 'var(--surface)', radius = 16 }: GroupPanelProps) {
  return <div style={{ padding, borderRadius: radius, background: color }}>{children}</div>
}

interface GroupViewProps {
  title?: string
  padding?: CSSProperties['padding']
  /** Usually one `GroupPanel`. */
  children?: ReactNode
}

/** A titled part of a settings page. */
export function GroupView({ title, padding = '10px 15px', children }: GroupViewProps) {
  return (
    <section aria-label={title} style={{ padding }}>
      {title !== undefined && <GroupTitle>{title}</GroupTitle>}
      {children}
    </section>
  )
}

export const GroupTitle = ({ children }: { children: ReactNode }) => <h2 className={styles.groupTitle}>{children}</h2>

export const ItemTitle = ({ children }: { children: ReactNode }) => <p className={styles.itemTitle}>{children}</p>

/** `className` replaces its look. */
export const ItemSecondTitle = ({
  children,
  className = styles.itemSecondTitle,
}: {
  children: ReactNode
  className?: string
}) => <p className={className}>{children}</p>
