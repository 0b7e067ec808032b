import type { Services } from '#/base/Services'
import { AppLocalizations, type Sprintf } from '#/i18n/AppLocalizations'
import { AppConfig } from '#/model/config/AppConfig'
import type { ServerConfig } from '#/model/config/ServerConfig'
import { readMediaDuration } from '#/platform/readMediaDuration'

const smallestBytes = 50
/** Bits per second: less than that is silence or a broken file. */
const lowestBitRate = 16_000
const MiB = 1024 ** 2
const GiB = 1024 ** 3

/** Says whether a picked sound or film can be imported. */
export class MediaFileCheck {
  static make = ({ get }: Services) => new MediaFileCheck(get(AppConfig), get(AppLocalizations), readMediaDuration)

  constructor(
    private readonly config: { readonly serverConfig: ServerConfig },
    private readonly localizations: { readonly state: { readonly sprintf: Sprintf } },
    private readonly readDuration: (file: Blob) => Promise<number | undefined>,
  ) {}

  isSupportAudioFile(name: string, { excludeAac = false } = {}): boolean {
    const ending = getEnding(name)
    return !(excludeAac && ending === 'aac') && this.config.serverConfig.supportAudio.split(',').includes(ending)
  }

  isSupportVideoFile(name: string): boolean {
    return this.config.serverConfig.supportVideo.split(',').includes(getEnding(name))
  }

  /** What speaks against importing the file, in the learner's language; nothing when it is fine. */
  async checkFileValidity(file: File): Promise<string | undefined> {
    const { sprintf } = this.localizations.state
    const { supportAudio, supportVideo, supportAudioMaxLength, supportVideoMaxLength } = this.config.serverConfig
    if (this.isSupportAudioFile(file.name)) {
      if (file.size > supportAudioMaxLength)
        return sprintf('Audio file size exceeds limit (%sMB)', Math.round(supportAudioMaxLength / MiB))
      if (file.size < smallestBytes) return sprintf('Audio file data error')
      const duration = await this.readDuration(file)
      if (duration && (file.size * 8) / duration < lowestBitRate)
        return sprintf('Audio file may be corrupted or silent, please select another file')
      return undefined
    }
    if (!this.isSupportVideoFile(file.name))
      return sprintf(
        'Unsupported file format. Please select an audio file (%s) or video file (%s})',
        supportAudio,
        supportVideo,
      )
    if (file.size > supportVideoMaxLength)
      return sprintf('Video file size exceeds limit (%sGB)', Math.round(supportVideoMaxLength / GiB))
    return file.size < smallestBytes ? sprintf('Video file data error') : undefined
  }
}

/** Without the dot, in lower case; empty when there is none. */
const getEnding = (name: string) => /\.([^./]*)$/.exec(name)?.[1]?.toLowerCase() ?? ''
