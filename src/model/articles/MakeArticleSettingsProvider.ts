import { type InferOutput, nullish, string } from 'valibot'
import type { Services } from '#/base/Services'
import { record } from '#/base/schema'
import { StoredRecord } from '#/model/settings/StoredRecord'
import { VoiceTone } from '#/model/voice/VoiceTone'
import { Preferences } from '#/platform/Preferences'

type MakeArticleSettings = InferOutput<typeof makeArticleSettingsSchema>
const makeArticleSettingsSchema = record({
  /** The id of the voice that reads the articles; empty until the learner chooses one. */
  voiceTone: nullish(string(), ''),
})

/** What the learner has chosen for articles that the app makes. */
export class MakeArticleSettingsProvider extends StoredRecord<MakeArticleSettings> {
  static make = ({ get }: Services) => new MakeArticleSettingsProvider(get(Preferences))

  constructor(preferences: Preferences) {
    super(preferences, 'make_article_settings', makeArticleSettingsSchema)
  }

  get voiceTone(): VoiceTone {
    return VoiceTone.from(this.state.voiceTone)
  }

  updateVoiceTone({ id }: VoiceTone) {
    this.change({ voiceTone: id })
  }
}
