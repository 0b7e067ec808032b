import { BackIconPanel } from './BackIconPanel'
import { BasePage } from './BasePage'
import styles from './NotFoundPage.module.css'

const notFound = '404'

/** Stands in for a page that no route leads to. */
export function NotFoundPage() {
  return (
    <BasePage title={notFound} leading={<BackIconPanel />} isTitleCentred>
      <p className={styles.message}>{notFound}</p>
    </BasePage>
  )
}
