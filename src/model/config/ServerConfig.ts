import { boolean, type InferOutput, nullish, string } from 'valibot'
import { maybe, record, wholeNumber } from '#/base/schema'

const MiB = 1024 * 1024

/** What the server decides about single features. Sizes are in bytes. */
export type ServerConfig = InferOutput<typeof serverConfigSchema>
export const serverConfigSchema = record({
  /** Where the sounds of words and all files without a host of their own lie. */
  audioUrl: string(),
  /** The most words an article may have. */
  articleMaxLength: nullish(wholeNumber, 3000),
  /** Counts up when generated speech has changed, so that old copies are fetched again. */
  ttsVersion: nullish(string(), ''),
  /** The kinds of files that can be imported: their extensions, with commas between. */
  supportAudio: nullish(string(), 'mp3,wav,m4a,wma,aac'),
  supportVideo: nullish(string(), 'mp4,mov,avi,wmv,flv,mkv,webm'),
  supportAudioMaxLength: nullish(wholeNumber, 10 * MiB),
  supportVideoMaxLength: nullish(wholeNumber, 1024 * MiB),
  googleDriveEnable: nullish(boolean(), true),
  youtubeUrlEnable: nullish(boolean(), false),
  /** Turns an imported file into the sound that is uploaded: the arguments of FFmpeg, with @INPUT and @OUTPUT. */
  audioConvertCmd: nullish(string(), '-y -i @INPUT -vn -sn -c:a aac -b:a 128k -ar 44100 -af volume=1.0 @OUTPUT'),
  audioConvertFormat: nullish(string(), 'm4a'),
  /** Finds what to take out of a word's description to get plain text. */
  wordDescriptionFormatPattern: maybe(string()),
  /** Where the activity button of the home page leads: an address or a route. */
  giftButtonUrl: maybe(string()),
  /** The public key of the hosted backend. */
  supabaseAnonKey: maybe(string()),
  baiduDriveTokenUrl: maybe(string()),
  aliyunDriveTokenUrl: maybe(string()),
  /** From this size on, a file is uploaded in parts. */
  chunkUploadThreshold: nullish(wholeNumber, 40 * MiB),
  chunkSize: nullish(wholeNumber, 20 * MiB),
  maxConcurrentChunks: nullish(wholeNumber, 3),
})
