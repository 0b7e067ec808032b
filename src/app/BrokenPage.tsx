import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Device } from '#/platform/Device'
import { FailedView } from '#/ui/loading'
import { BackIconPanel, BasePage } from '#/ui/page'

/**
 * Stands in for a page that can't be shown: a fault of ours, or its code could not be loaded. That also happens to an app
 * left open while a new version came out; reloading gets the new one.
 */
export function BrokenPage() {
  const sprintf = useSprintf()
  const device = useService(Device)
  return (
    <BasePage leading={<BackIconPanel />}>
      <FailedView text={sprintf('This page could not be opened')} onRetry={() => device.reload()} />
    </BasePage>
  )
}
