import type { Files } from './Files'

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
    const link = document.createElement('a')
    link.href = URL.createObjectURL(new Blob([file], { type: 'application/vnd.android.package-archive' }))
    link.download = filePath.slice(filePath.lastIndexOf('/') + 1)
    link.click()
    setTimeout(() => URL.revokeObjectURL(link.href), 60_000) // the phone reads it after the click
    return true
  }
}
