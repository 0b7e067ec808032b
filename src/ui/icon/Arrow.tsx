import { Icon } from './Icon'
import styles from './icons.module.css'

interface ArrowProps {
  /** Edge length in pixels. */
  size?: number
  isBack?: boolean
  className?: string
}

/** Leads on to what comes next, or back, in the direction of reading. An arrow that opens something downwards is an `Icon`. */
export const Arrow = ({ size = 14, isBack = false, className = '' }: ArrowProps) => (
  <Icon name="arrow_right" size={size} className={`${isBack ? styles.back : styles.on} ${className}`} />
)
