import { useSprintf } from '#/i18n/react'
import { BasePage } from '#/ui/page'
import { Button } from '#/ui/style'
import styles from './StartFailedPage.module.css'

interface StartFailedPageProps {
  onRetry: () => void
  /** Deletes all that the app keeps on this device. */
  onReset: () => void
}

/** Start-up always ends in a screen; this is the one for when something vital is missing. */
export function StartFailedPage({ onRetry, onReset }: StartFailedPageProps) {
  const sprintf = useSprintf()
  return (
    <BasePage hasAppBar={false}>
      <div className={styles.message}>
        <img src="/assets/images/img_no_data.webp" alt="" width={160} />
        <h1>{sprintf('Tavrino could not start')}</h1>
        <p>{sprintf('Check your connection and try again. If that does not help, reset the app on this device.')}</p>
        <Button onClick={onRetry}>{sprintf('Retry')}</Button>
        <Button variant="text" onClick={onReset}>
          {sprintf('Reset the app')}
        </Button>
      </div>
    </BasePage>
  )
}
