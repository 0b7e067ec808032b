import { sha256OfFile } from '#/base/digests'
import { isJsonObject } from '#/base/json'
import type { Services } from '#/base/Services'
import type { VoiceRecording } from '#/model/recording/VoiceRecordingManager'
import { VoiceFiles } from '#/model/voice/VoiceFiles'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import { documents } from '#/platform/cachePaths'
import { Files } from '#/platform/Files'
import type { MessageInfo } from './MessageInfo'

const addressOf = ({ messageType, content }: MessageInfo) =>
  messageType === 'voice' && isJsonObject(content) && typeof content.url === 'string' ? content.url : undefined

/** Apart from the copies of what the server has, which the learner may clear at any time. */
const unsentPath = (url: string) => `${documents}/unsentVoice/${url.slice(url.lastIndexOf('/') + 1)}`

/**
 * The recordings of voice messages. The server keeps files under the digest of their bytes: so one has its address before it
 * is sent, and the phone plays its own copy by it, whether the server has it or not.
 */
export class VoiceMessages {
  static make = ({ get }: Services) => new VoiceMessages(get(VoiceFiles), get(Files))

  constructor(
    private readonly copies: Pick<VoiceFiles, 'open' | 'keep' | 'forget'>,
    private readonly files: Pick<Files, 'info' | 'read' | 'write' | 'remove'>,
  ) {}

  /** Keeps a recording on the phone, and gives the content of its message. */
  async keep({ file, seconds }: VoiceRecording): Promise<object> {
    const format = file.name.slice(file.name.lastIndexOf('.') + 1)
    const url = `/uploads/${await sha256OfFile(file)}.${format}`
    await this.files.write(unsentPath(url), file)
    await this.copies.keep(WordVoiceSource.fromAddress(url), file)
    return { duration: seconds, size: file.size, format, url }
  }

  /** Nothing when it is lost. */
  async open(message: MessageInfo): Promise<Blob | undefined> {
    const url = addressOf(message)
    if (url && (await this.files.info(unsentPath(url)))) return this.files.read(unsentPath(url))
    const sound = url ? await this.copies.open(WordVoiceSource.fromAddress(url)) : undefined
    return sound && new Response(sound.data).blob()
  }

  /** The server has it: what the phone keeps from now on is a copy. */
  async release(message: MessageInfo): Promise<void> {
    const url = addressOf(message)
    if (url) await this.files.remove(unsentPath(url))
  }

  /** For a message that the learner deletes. */
  async forget(message: MessageInfo): Promise<void> {
    const url = addressOf(message)
    await this.release(message)
    if (url) await this.copies.forget(WordVoiceSource.fromAddress(url))
  }
}
