import type { Services } from '#/base/Services'
import { StoredRecord } from '#/model/settings/StoredRecord'
import { Preferences } from '#/platform/Preferences'
import { type WordPlayerSettings, wordPlayerSettingsSchema } from './WordPlayerSettings'

/** The settings of the word player. */
export class PlaybackSettingsProvider extends StoredRecord<WordPlayerSettings> {
  static make = ({ get }: Services) => new PlaybackSettingsProvider(get(Preferences))

  constructor(preferences: Preferences) {
    super(preferences, 'WordPlayerSettings', wordPlayerSettingsSchema)
  }
}
