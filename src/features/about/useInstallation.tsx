import { logHandle } from '#/base/log'
import { useService } from '#/base/react'
import { useSprintf } from '#/i18n/react'
import { AppDownloadService } from '#/model/upgrade/AppDownloadService'
import type { Update } from '#/model/upgrade/AppUpgrade'
import { ApkInstaller } from '#/platform/ApkInstaller'
import { Navigator } from '#/ui/navigator'
import { Toasts } from '#/ui/toast'
import { DownloadDialog } from './DownloadDialog'

/** Downloads the package, unless that has been done, and hands it to the phone. */
export function useInstallation(update: Update): () => Promise<void> {
  const sprintf = useSprintf()
  const navigator = useService(Navigator)
  const downloads = useService(AppDownloadService)
  const installer = useService(ApkInstaller)
  const { showToast } = useService(Toasts)

  const download = async () => {
    const isHeld = update.isForced
    navigator.open<void>({
      kind: 'popup',
      isHeld,
      content: ({ close }) => <DownloadDialog isHeld={isHeld} onClose={close} />,
    })
    const answer = await downloads.startDownload(update)
    if (!answer) return null // the one that runs already tells its end
    if (answer.ok) return answer.value
    const reason =
      answer.error === 'damaged'
        ? sprintf('The package is damaged')
        : sprintf('Network is abnormal, please check your current network configuration')
    showToast(sprintf('Download failed: %s', reason))
    return null
  }
  return async () => {
    const path = (await downloads.resolveDownloadedApkPathOrClear()) ?? (await download())
    if (!path) return
    try {
      if (!(await installer.installApk(path))) showToast(sprintf('Failed to install APK'))
    } catch (exception) {
      logHandle(exception, 'install app failed')
      showToast(sprintf('Failed to install APK: %s', String(exception)))
    }
  }
}
