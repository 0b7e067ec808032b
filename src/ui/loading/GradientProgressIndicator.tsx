import styles from './GradientProgressIndicator.module.css'

/** The turning ring of the larger loading dialog. */
export function GradientProgressIndicator() {
  return <div className={styles.ring} aria-hidden="true" />
}
