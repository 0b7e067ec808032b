import type { ReactNode } from 'react'
import CommonStyle from '#/ui/controls/common.module.css'
import styles from './IconPanel.module.css'

interface IconPanelProps {
  /** The icon or picture. */
  children: ReactNode
  /** Edge length in pixels. */
  size: number
  /** Any CSS colour. */
  background: string
  /** How round the corners are; without it the panel is a circle. */
  radius?: number
  /** Stands below. */
  caption?: ReactNode
  onTap?: () => void
  /** What a panel without a caption means, for screen readers. */
  label?: string
}

/** An icon on a circle or a rounded square. */
export function IconPanel({ children, size, background, radius, caption, onTap, label }: IconPanelProps) {
  const content = (
    <>
      <span
        className={styles.shape}
        style={{ inlineSize: size, blockSize: size, borderRadius: radius ?? '50%', background }}
      >
        {children}
      </span>
      {caption}
    </>
  )
  return onTap ? (
    <button type="button" aria-label={label} className={`${styles.panel} ${CommonStyle.touchTarget}`} onClick={onTap}>
      {content}
    </button>
  ) : (
    <span className={styles.panel} {...(label !== undefined && { role: 'img', 'aria-label': label })}>
      {content}
    </span>
  )
}
