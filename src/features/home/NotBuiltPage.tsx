import type { TextKey } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { BackIconPanel, BasePage } from '#/ui/page'
import styles from './NotBuiltPage.module.css'

/** Stands where a later feature will stand, and says so. */
export function NotBuiltPage({ title }: { title: TextKey }) {
  const sprintf = useSprintf()
  return (
    <BasePage title={sprintf(title)} leading={<BackIconPanel />} isTitleCentred>
      <div className={styles.message}>
        <img src="/assets/images/img_no_data.webp" alt="" width={160} />
        <p>{sprintf('This page is not built yet.')}</p>
      </div>
    </BasePage>
  )
}
