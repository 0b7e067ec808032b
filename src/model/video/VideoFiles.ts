import { log, logHandle } from '#/base/log'
import type { Services } from '#/base/Services'
import { FileFetcher } from '#/data/downloads/FileFetcher'
import { generateCacheFilePath } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import { isValidFile } from '#/platform/isValidFile'

/** Finds the film of a message: on the phone, or else on the network, from where it comes only once. */
export class VideoFiles {
  static make = ({ get }: Services) => new VideoFiles(get(Files), get(FileFetcher))

  constructor(
    private readonly files: Pick<Files, 'info' | 'read'>,
    private readonly fetcher: Pick<FileFetcher, 'downloadFile'>,
  ) {}

  /** The file, or the address itself when it can't be downloaded. Nothing when a file of the phone is gone. */
  async find(videoPath: string, fileMimeType: string): Promise<Blob | string | undefined> {
    try {
      if (!/^https?:\/\//.test(videoPath)) return await this.files.read(videoPath)
      const known = generateCacheFilePath(videoPath, { fileMimeType })
      if (await isValidFile(this.files, known)) return await this.files.read(known)
      const path = await this.fetcher.downloadFile(videoPath, { fileMimeType })
      log(
        path
          ? `downloadFile onSuccess. url:${videoPath},cacheFilePath:${path}`
          : `downloadFile onFailed. url:${videoPath}`,
      )
      return path ? await this.files.read(path) : videoPath
    } catch (exception) {
      logHandle(exception, 'Error reading a video')
      return undefined
    }
  }
}
