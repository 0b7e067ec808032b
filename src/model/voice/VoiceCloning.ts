import { type Outcome, refusal, success } from '#/base/Outcome'
import type { Services } from '#/base/Services'
import type { ApiFailure } from '#/data/http/ApiFailure'
import { FileUploads } from '#/data/uploads/FileUploads'
import { measurePitch } from '#/platform/measurePitch'
import { MakeArticleSettingsProvider } from './MakeArticleSettingsProvider'
import { UserVoiceTones } from './UserVoiceTones'

/** "given-up": the learner has left meanwhile. "unkept": the sample is there, but no voice can be made of it. */
type CloningFailure = ApiFailure | { readonly kind: 'given-up' | 'unkept' }

/** Makes a voice of a recording, which reads the learner's articles from then on. */
export class VoiceCloning {
  static make = ({ get }: Services) =>
    new VoiceCloning(get(FileUploads), get(UserVoiceTones), get(MakeArticleSettingsProvider))

  constructor(
    private readonly uploads: Pick<FileUploads, 'uploadRecording'>,
    private readonly voices: Pick<UserVoiceTones, 'add'>,
    private readonly settings: Pick<MakeArticleSettingsProvider, 'updateVoiceTone'>,
  ) {}

  /** Gives the address of the sample, which stands for the voice. */
  async clone(sample: File, signal: AbortSignal): Promise<Outcome<string, CloningFailure>> {
    const pitch = await measurePitch(sample)
    const answer = await this.uploads.uploadRecording(sample, { pitch, showError: false, signal })
    if (signal.aborted) return refusal({ kind: 'given-up' })
    if (!answer.ok) return answer
    if (!(await this.voices.add(answer.value))) return refusal({ kind: 'unkept' })
    this.settings.updateVoiceTone(answer.value)
    return success(answer.value)
  }
}
