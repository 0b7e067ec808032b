import { type JsonObject, readBoolean, readInteger, readRequired, readText } from '#/base/json'

const MiB = 1024 * 1024

/** What the server decides about single features. Sizes are in bytes. */
export interface ServerConfig {
  /** Where the sounds of words and all files without a host of their own lie. */
  readonly audioUrl: string
  /** The most words an article may have. */
  readonly articleMaxLength: number
  /** Counts up when generated speech has changed, so that old copies are fetched again. */
  readonly ttsVersion: string
  /** The kinds of files that can be imported: their extensions, with commas between. */
  readonly supportAudio: string
  readonly supportVideo: string
  readonly supportAudioMaxLength: number
  readonly supportVideoMaxLength: number
  readonly googleDriveEnable: boolean
  readonly youtubeUrlEnable: boolean
  /** Turns an imported file into the sound that is uploaded: the arguments of FFmpeg, with @INPUT and @OUTPUT. */
  readonly audioConvertCmd: string
  readonly audioConvertFormat: string
  /** Finds what to take out of a word's description to get plain text. */
  readonly wordDescriptionFormatPattern: string | null
  /** Where the activity button of the home page leads: an address or a route. */
  readonly giftButtonUrl: string | null
  /** The public key of the hosted backend. */
  readonly supabaseAnonKey: string | null
  readonly baiduDriveTokenUrl: string | null
  readonly aliyunDriveTokenUrl: string | null
  /** From this size on, a file is uploaded in parts. */
  readonly chunkUploadThreshold: number
  readonly chunkSize: number
  readonly maxConcurrentChunks: number
}

export const ServerConfig = {
  fromJson: (json: JsonObject): ServerConfig => ({
    audioUrl: readRequired(readText, json, 'audioUrl'),
    articleMaxLength: readInteger(json, 'articleMaxLength') ?? 3000,
    ttsVersion: readText(json, 'ttsVersion') ?? '',
    supportAudio: readText(json, 'supportAudio') ?? 'mp3,wav,m4a,wma,aac',
    supportVideo: readText(json, 'supportVideo') ?? 'mp4,mov,avi,wmv,flv,mkv,webm',
    supportAudioMaxLength: readInteger(json, 'supportAudioMaxLength') ?? 10 * MiB,
    supportVideoMaxLength: readInteger(json, 'supportVideoMaxLength') ?? 1024 * MiB,
    googleDriveEnable: readBoolean(json, 'googleDriveEnable') ?? true,
    youtubeUrlEnable: readBoolean(json, 'youtubeUrlEnable') ?? false,
    audioConvertCmd:
      readText(json, 'audioConvertCmd') ?? '-y -i @INPUT -vn -sn -c:a aac -b:a 128k -ar 44100 -af volume=1.0 @OUTPUT',
    audioConvertFormat: readText(json, 'audioConvertFormat') ?? 'm4a',
    wordDescriptionFormatPattern: readText(json, 'wordDescriptionFormatPattern'),
    giftButtonUrl: readText(json, 'giftButtonUrl'),
    supabaseAnonKey: readText(json, 'supabaseAnonKey'),
    baiduDriveTokenUrl: readText(json, 'baiduDriveTokenUrl'),
    aliyunDriveTokenUrl: readText(json, 'aliyunDriveTokenUrl'),
    chunkUploadThreshold: readInteger(json, 'chunkUploadThreshold') ?? 40 * MiB,
    chunkSize: readInteger(json, 'chunkSize') ?? 20 * MiB,
    maxConcurrentChunks: readInteger(json, 'maxConcurrentChunks') ?? 3,
  }),
}
