import { useCallback, useEffect, useState } from 'react'
import { useBusy, useService } from '#/base/react'
import { Hosts } from '#/data/network/Hosts'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { useSprintf } from '#/i18n/react'
import { Device } from '#/platform/Device'
import { Button } from '#/ui/controls'
import { NoticeDialog } from '#/ui/dialog'
import { FailedView } from '#/ui/loading'
import { BasePage } from '#/ui/page'

interface StartFailedPageProps {
  onRetry: () => Promise<void>
  /** Deletes all that the app keeps on this device. */
  onReset: () => void
}

/**
 * Start-up always ends in a screen; this is the one for when something vital is missing. Mostly that is the network, with
 * which it goes on by itself.
 */
export function StartFailedPage({ onRetry, onReset }: StartFailedPageProps) {
  const sprintf = useSprintf()
  const device = useService(Device)
  const hosts = useService(Hosts)
  const hasTexts = useService(AppLocalizations).isLoaded
  const [isTrying, whileTrying] = useBusy()
  const retry = useCallback(() => whileTrying(onRetry()), [onRetry, whileTrying])
  useEffect(() => {
    if (isTrying) return
    const offs = [hosts.onReturn(retry), device.onNetwork((network) => network !== 'none' && void retry())]
    return () => {
      for (const off of offs) off()
    }
  }, [isTrying, retry, hosts, device])

  return (
    <BasePage hasAppBar={false}>
      <FailedView
        text={sprintf('Tavrino could not start')}
        hint={
          hasTexts
            ? sprintf('Check your connection and try again. If that does not help, reset the app on this device.')
            : sprintf('Check your connection and try again.')
        }
        onRetry={retry}
        isRetrying={isTrying}
      >
        {hasTexts && <Reset onReset={onReset} />}
      </FailedView>
    </BasePage>
  )
}

/** Helps when something on the device is broken, and costs all that lies there. */
function Reset({ onReset }: Pick<StartFailedPageProps, 'onReset'>) {
  const sprintf = useSprintf()
  const [isAsking, setAsking] = useState(false)
  return (
    <>
      <Button variant="text" style={{ color: 'var(--error-text)' }} onClick={() => setAsking(true)}>
        {sprintf('Reset the app')}
      </Button>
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
    </>
  )
}
