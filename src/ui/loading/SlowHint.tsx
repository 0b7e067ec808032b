import { useSprintf } from '#/i18n/react'
import styles from './SlowHint.module.css'

/** Below a spinner: says after a while why it still turns. */
export function SlowHint() {
  const sprintf = useSprintf()
  return <p className={styles.hint}>{sprintf('The connection is slow or does not answer.')}</p>
}
