import styles from './PageViewIndicator.module.css'

interface PageViewIndicatorProps {
  count: number
  index: number
}

/** A mark for each page of a `Pager`. */
export function PageViewIndicator({ count, index }: PageViewIndicatorProps) {
  return (
    <div className={styles.indicator} role="img" aria-label={count > 0 ? `${index + 1}/${count}` : undefined}>
      {Array.from({ length: count }, (_, page) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a page is its number
        <span key={page} className={styles.mark} data-current={page === index || undefined} />
      ))}
    </div>
  )
}
