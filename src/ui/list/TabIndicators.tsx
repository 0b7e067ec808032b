import styles from './TabBar.module.css'

/** A thin line with square ends under the chosen tab. */
export function CustomerUnderlineTabIndicator({ width = 20 }: { width?: number }) {
  return <div className={styles.line} style={{ inlineSize: width }} />
}

/** A small bar with round ends under the chosen tab, `inset` pixels above its lower edge. */
export function FixedWidthUnderlineIndicator({ width = 20, inset = 0 }: { width?: number; inset?: number }) {
  return <div className={styles.roundedBar} style={{ inlineSize: width, marginBlockEnd: inset }} />
}
