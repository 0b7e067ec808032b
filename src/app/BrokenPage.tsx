import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Device } from '#/platform/Device'
import { FailedView } from '#/ui/loading'
import { LostPageError } from '#/ui/navigator'
import { BackIconPanel, BasePage } from '#/ui/page'

interface BrokenPageProps {
  error?: unknown
  /** Not where all pages are gone with it. */
  hasWayBack?: boolean
}

/**
 * Stands in for a page that can't be shown: a fault of ours, or its code could not be loaded. That also happens to an app
 * left open while a new version came out; reloading gets the new one.
 */
export function BrokenPage({ error, hasWayBack = false }: BrokenPageProps) {
  const sprintf = useSprintf()
  const device = useService(Device)
  const reasons =
    error instanceof LostPageError
      ? { text: sprintf('This page could not be opened') }
      : {
          text: sprintf('Something went wrong on this page'),
          hint: sprintf('This is a fault of the app, not of your connection. Please try again.'),
        }
  return (
    <BasePage hasAppBar={hasWayBack} leading={<BackIconPanel />}>
      <FailedView {...reasons} onRetry={() => device.reload()} />
    </BasePage>
  )
}
