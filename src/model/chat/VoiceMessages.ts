import { sha256OfFile } from '#/base/digests'
import { isJsonObject } from '#/base/json'
import type { Services } from '#/base/Services'
import type { VoiceRecording } from '#/model/recording/VoiceRecordingManager'
import { VoiceFiles } from '#/model/voice/VoiceFiles'
import { WordVoiceSource } from '#/model/voice/VoiceSource'
import type { MessageInfo } from './MessageInfo'

const addressOf = ({ messageType, content }: MessageInfo) =>
  messageType === 'voice' && isJsonObject(content) && typeof content.url === 'string' ? content.url : undefined

/**
 * The recordings of voice messages. The server keeps files under the digest of their bytes: so one has its address before it
 * is sent, and the phone plays its own copy by it, whether the server has it or not.
 */
export class VoiceMessages {
  static make = ({ get }: Services) => new VoiceMessages(get(VoiceFiles))

  constructor(private readonly files: Pick<VoiceFiles, 'open' | 'keep' | 'forget'>) {}

  /** Keeps a recording on the phone, and gives the content of its message. */
  async keep({ file, seconds }: VoiceRecording): Promise<object> {
    const url = `/uploads/${await sha256OfFile(file)}.m4a`
    await this.files.keep(WordVoiceSource.fromAddress(url), file)
    return { duration: seconds, size: file.size, format: 'm4a', url }
  }

  /** Nothing when it is lost. */
  async open(message: MessageInfo): Promise<Blob | undefined> {
    const url = addressOf(message)
    const sound = url ? await this.files.open(WordVoiceSource.fromAddress(url)) : undefined
    return sound && new Response(sound.data).blob()
  }

  /** For a message that the learner deletes. */
  async forget(message: MessageInfo): Promise<void> {
    const url = addressOf(message)
    if (url) await this.files.forget(WordVoiceSource.fromAddress(url))
  }
}
