import styles from './RoundedLine.module.css'

/** The bar at the top of a sheet that says it can be pulled. */
export function RoundedLine({ color = 'var(--dialog-indicator-bar)' }: { color?: string }) {
  return <div className={styles.line} style={{ background: color }} />
}
