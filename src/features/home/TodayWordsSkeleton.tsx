import styles from './TodayWordsSkeleton.module.css'

/** Stands in for the words of the day while they are chosen; as high as they are, so that what lies below stays. */
export const TodayWordsSkeleton = () => (
  <div className={styles.skeleton} aria-hidden="true">
    <div />
    <span />
    <span />
    <span />
    <span />
  </div>
)
