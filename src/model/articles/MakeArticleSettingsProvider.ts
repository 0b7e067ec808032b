import { isJsonObject } from '#/base/json'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { VoiceTone } from '#/model/voice/VoiceTone'
import { Preferences } from '#/platform/Preferences'

const storageKey = 'make_article_settings'

function readStored(preferences: Preferences) {
  const stored = preferences.getJson(storageKey)
  return isJsonObject(stored) ? stored : {}
}

const readState = (preferences: Preferences) => ({
  voiceTone: VoiceTone.from(readStored(preferences).voiceTone),
})

/** What the learner has chosen for articles that the app makes: so far, the voice that reads them. */
export class MakeArticleSettingsProvider extends Store<{ readonly voiceTone: VoiceTone }> {
  static make = ({ get }: Services) => new MakeArticleSettingsProvider(get(Preferences))

  constructor(private readonly preferences: Preferences) {
    super(readState(preferences))
    preferences.onChange((key) => key === storageKey && this.update(readState(preferences)))
  }

  updateVoiceTone({ id }: VoiceTone) {
    this.preferences.setJson(storageKey, { ...readStored(this.preferences), voiceTone: id })
  }
}
