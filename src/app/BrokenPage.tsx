import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { Device } from '#/platform/Device'
import { BackIconPanel, BasePage } from '#/ui/page'
import { Button } from '#/ui/style'
import styles from './StartFailedPage.module.css'

/**
 * Stands in for a page that can't be shown: a fault of ours, or its code could not be loaded. That also happens to an app
 * left open while a new version came out; reloading gets the new one.
 */
export function BrokenPage() {
  const sprintf = useSprintf()
  const device = useService(Device)
  return (
    <BasePage leading={<BackIconPanel />}>
      <div className={styles.message}>
        <img src="/assets/images/img_no_data.webp" alt="" width={160} />
        <h1>{sprintf('This page could not be opened')}</h1>
        <Button onClick={() => device.reload()}>{sprintf('Retry')}</Button>
      </div>
    </BasePage>
  )
}
