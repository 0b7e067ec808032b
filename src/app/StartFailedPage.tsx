import { useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { NoticeDialog } from '#/ui/dialog'
import { BasePage } from '#/ui/page'
import { Button } from '#/ui/style'
import styles from './StartFailedPage.module.css'

interface StartFailedPageProps {
  onRetry: () => Promise<void>
  /** Deletes all that the app keeps on this device. */
  onReset: () => void
}

/** Start-up always ends in a screen; this is the one for when something vital is missing. */
export function StartFailedPage({ onRetry, onReset }: StartFailedPageProps) {
  const sprintf = useSprintf()
  const [isAsking, setAsking] = useState(false)
  const [isTrying, setTrying] = useState(false)
  const retry = async () => {
    setTrying(true) // a second tap would start everything twice
    await onRetry()
    setTrying(false)
  }
  return (
    <BasePage hasAppBar={false}>
      <div className={styles.message}>
        <img src="/assets/images/img_no_data.webp" alt="" width={160} />
        <h1>{sprintf('Tavrino could not start')}</h1>
        <p>{sprintf('Check your connection and try again. If that does not help, reset the app on this device.')}</p>
        <Button disabled={isTrying} onClick={retry}>
          {sprintf('Retry')}
        </Button>
        <Button variant="text" onClick={() => setAsking(true)}>
          {sprintf('Reset the app')}
        </Button>
      </div>
      {isAsking && (
        <NoticeDialog
          message={sprintf('This deletes all that you have learned on this device. It cannot be undone.')}
          positiveText={sprintf('RESET APP')}
          negativeText={sprintf('CANCEL')}
          isDestructive
          onAnswer={(isConfirmed) => {
            setAsking(false)
            if (isConfirmed) onReset()
          }}
        />
      )}
    </BasePage>
  )
}
