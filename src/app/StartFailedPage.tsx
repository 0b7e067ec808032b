import { useState } from 'react'
import { useSprintf } from '#/i18n/react'
import { NoticeDialog } from '#/ui/dialog'
import { FailedView } from '#/ui/list'
import { BasePage } from '#/ui/page'
import { Button } from '#/ui/style'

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
      <FailedView
        text={sprintf('Tavrino could not start')}
        hint={sprintf('Check your connection and try again. If that does not help, reset the app on this device.')}
        onRetry={retry}
        isRetrying={isTrying}
      >
        <Button variant="text" onClick={() => setAsking(true)}>
          {sprintf('Reset the app')}
        </Button>
      </FailedView>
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
