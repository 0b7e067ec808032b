import { type CSSProperties, useEffect } from 'react'
import { useService, useStore } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AppDownloadService } from '#/model/upgrade/AppDownloadService'
import { Modal } from '#/ui/page'
import styles from './DownloadDialog.module.css'

interface DownloadDialogProps {
  /** Whether it stays until the end. */
  isHeld: boolean
  onClose: () => void
}

/** How far the download of the package is. Whoever has put it away gets it back with another tap on the update. */
export function DownloadDialog({ isHeld, onClose }: DownloadDialogProps) {
  const sprintf = useSprintf()
  const { isDownloading, progress } = useStore(useService(AppDownloadService), (state) => state)
  useEffect(() => {
    if (!isDownloading) onClose()
  }, [isDownloading, onClose])
  const percentage = `${(progress * 100).toFixed(1)}%`
  return (
    <Modal
      label={sprintf('Downloading...')}
      barrierColor="var(--dialog-barrier)"
      onTapOutside={isHeld ? undefined : onClose}
      className={styles.card}
    >
      <div
        className={styles.progress}
        role="progressbar"
        aria-label={sprintf('Downloading...')}
        aria-valuenow={Math.round(progress * 100)}
        style={{ '--progress': progress } as CSSProperties}
      >
        <svg viewBox="0 0 100 100" aria-hidden="true">
          <circle cx="50" cy="50" r="47" pathLength="1" />
          <circle cx="50" cy="50" r="47" pathLength="1" className={styles.done} />
        </svg>
        {percentage}
      </div>
      <p className={styles.text}>{sprintf('Downloading...')}</p>
    </Modal>
  )
}
