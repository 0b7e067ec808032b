import { sha256OfFile } from '#/base/digests'
import { logError, logHandle } from '#/base/log'
import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { FileFetcher } from '#/data/downloads/FileFetcher'
import { documents } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import type { Update } from './AppUpgrade'

const target = `${documents}/app-release.apk`

interface State {
  readonly isDownloading: boolean
  /** From 0 to 1; 0 as long as nobody knows the size. */
  readonly progress: number
  readonly downloadedApkPath: string | null
}

/** Fetches the package of a newer version, and keeps it until the learner installs it or has no wish for it. */
export class AppDownloadService extends Store<State> {
  static make = ({ get }: Services) => new AppDownloadService(get(FileFetcher), get(Files))

  constructor(
    private readonly fetcher: Pick<FileFetcher, 'downloadFile'>,
    private readonly files: Pick<Files, 'info' | 'read' | 'remove'>,
  ) {
    super({ isDownloading: false, progress: 0, downloadedApkPath: null })
  }

  /** The path of the package, or what was wrong; nothing while another download runs. */
  async startDownload({
    address,
    sha256,
  }: Pick<Update, 'address' | 'sha256'>): Promise<Outcome<string, 'lost' | 'damaged'> | undefined> {
    if (this.state.isDownloading) return undefined
    this.update({ isDownloading: true, downloadedApkPath: null })
    try {
      await this.files.remove(target)
      const path = await this.fetcher.downloadFile(address, {
        cacheFilePath: target,
        onReceiveProgress: (received, total) => total > 0 && this.update({ progress: received / total }),
      })
      if (!path) {
        logError('download failed: the package did not come')
        return refusal('lost')
      }
      if (sha256 && (await sha256OfFile(await this.files.read(target))) !== sha256) {
        logError('download failed: the package is not the one that was announced')
        await this.files.remove(target)
        return refusal('damaged')
      }
      this.update({ downloadedApkPath: target })
      return success(target)
    } catch (exception) {
      logHandle(exception, 'download failed')
      return refusal('lost')
    } finally {
      this.update({ isDownloading: false, progress: 0 })
    }
  }

  /** The package, if it is still there. */
  async resolveDownloadedApkPathOrClear(): Promise<string | null> {
    const { downloadedApkPath } = this.state
    if (downloadedApkPath && !(await this.files.info(downloadedApkPath))) this.forget()
    return this.state.downloadedApkPath
  }

  forget() {
    this.update({ downloadedApkPath: null })
  }
}
