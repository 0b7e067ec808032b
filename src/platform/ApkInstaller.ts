import type { Files } from './Files'
import { saveFile } from './saveFile'

/** Brings a package of the app onto the phone. */
export abstract class ApkInstaller {
  /** False when the phone doesn't take it. */
  abstract installApk(filePath: string): Promise<boolean>
}

/** A page can't install anything: the package lands among the phone's downloads, where a tap installs it. */
export class BrowserApkInstaller extends ApkInstaller {
  constructor(private readonly files: Pick<Files, 'read'>) {
    super()
  }

  async installApk(filePath: string) {
    const file = await this.files.read(filePath)
    const apk = new Blob([file], { type: 'application/vnd.android.package-archive' })
    saveFile(apk, filePath.slice(filePath.lastIndexOf('/') + 1))
    return true
  }
}
