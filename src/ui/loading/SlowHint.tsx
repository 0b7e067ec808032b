import { createContext, use } from 'react'
import { useSprintf } from '#/i18n/react'
import styles from './SlowHint.module.css'

/** True around what waits for the phone itself, and for no connection. */
export const OwnWork = createContext(false)

/** Below a spinner: says after a while why it still turns. */
export function SlowHint() {
  const sprintf = useSprintf()
  if (use(OwnWork)) return null
  return <p className={styles.hint}>{sprintf('The connection is slow or does not answer.')}</p>
}
