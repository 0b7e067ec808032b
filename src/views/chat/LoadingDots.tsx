import { useSprintf } from '#/i18n/react'
import styles from './LoadingDots.module.css'

/** Three dots in turn, for somebody who is about to answer. */
export function LoadingDots() {
  const sprintf = useSprintf()
  return (
    <span className={styles.dots} role="status" aria-label={sprintf('Loading...')}>
      <i />
      <i />
      <i />
    </span>
  )
}
