import type { ComponentProps } from 'react'
import CommonStyle from './common.module.css'
import styles from './IconButton.module.css'

interface IconButtonProps extends ComponentProps<'button'> {
  /** What the icon means, for screen readers. */
  label: string
}

/** An icon to tap: `<IconButton label={sprintf('Search')} onClick={search}><Icon name="search" /></IconButton>`. */
export function IconButton({ label, className = '', ...button }: IconButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      className={`${CommonStyle.pressable} ${styles.iconButton} ${className}`}
      {...button}
    />
  )
}
