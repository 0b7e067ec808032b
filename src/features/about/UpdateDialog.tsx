import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AppDownloadService } from '#/model/upgrade/AppDownloadService'
import { isPackage, type Update } from '#/model/upgrade/AppUpgrade'
import { Button, IconButton, Mark } from '#/ui/controls'
import { Markdown } from '#/ui/markdown'
import { Modal } from '#/ui/page'
import { AppLogo } from '#/ui/panel'
import { LinkLauncher } from '#/ui/toast'
import styles from './UpdateDialog.module.css'
import { useInstallation } from './useInstallation'

interface UpdateDialogProps {
  update: Update
  onClose: () => void
}

/** Offers a newer version of the app. One that is needed can't be put off. */
export function UpdateDialog({ update, onClose }: UpdateDialogProps) {
  const sprintf = useSprintf()
  const launcher = useService(LinkLauncher)
  const downloads = useService(AppDownloadService)
  const hasDownloadedApk = useStore(downloads, ({ downloadedApkPath }) => downloadedApkPath !== null)
  const install = useInstallation(update)
  const title = update.title || sprintf('Discover the new version')

  const putOff = () => {
    downloads.forget()
    onClose()
  }
  return (
    <Modal label={title} barrierColor="var(--dialog-barrier)" className={styles.card}>
      {!update.isForced && (
        <div className={styles.corner}>
          <IconButton label={sprintf('Close')} onClick={putOff}>
            <Mark shape="close" size={20} />
          </IconButton>
        </div>
      )}
      <div className={styles.content}>
        <AppLogo size={80} />
        <h2 className={styles.title}>{title}</h2>
        <p className={styles.version}>{update.versionName || sprintf('New version')}</p>
        {update.details && (
          <section className={styles.details}>
            <h3>{sprintf('Update content')}</h3>
            <Markdown text={update.details} />
          </section>
        )}
      </div>
      <Button
        variant="positive"
        className={styles.button}
        onClick={() => (isPackage(update.address) ? void install() : void launcher.cLaunchUrl(update.address))}
      >
        {hasDownloadedApk ? sprintf('Start installation') : sprintf('Update now')}
      </Button>
      {!update.isForced && (
        <Button variant="text" className={styles.button} onClick={putOff}>
          {sprintf('Remind me later')}
        </Button>
      )}
    </Modal>
  )
}
