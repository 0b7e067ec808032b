/*
 * Keeps the word player's settings as observable state, backed by the preferences under one key.
 * Reading goes through the schema, which fills in what is missing; a change goes to the state
 * first and from there, as a whole, to storage.
 */
import { logWarning } from '#/base/log'
import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { read } from '#/base/schema'
import { Preferences } from '#/platform/Preferences'
import { type WordPlayerSettings, wordPlayerSettingsSchema } from './WordPlayerSettings'

const storageKey = 'WordPlayerSettings'

function readSettings(preferences: Preferences): WordPlayerSettings {
  const stored = read(wordPlayerSettingsSchema, preferences.getJson(storageKey) ?? {})
  if (stored.ok) return stored.value
  logWarning(`The settings of the word player are unreadable: ${stored.error}`)
  // An empty record gets every default, such as speed '1' and interval '0'. This throws only if
  // the schema refuses even that.
  const usual = read(wordPlayerSettingsSchema, {})
  if (!usual.ok) throw new Error(usual.error)
  return usual.value
}

/** The settings of the word player. */
export class PlaybackSettingsProvider extends Store<WordPlayerSettings> {
  static make = ({ get }: Services) => new PlaybackSettingsProvider(get(Preferences))

  constructor(private readonly preferences: Preferences) {
    super(readSettings(preferences))
    preferences.onChange((key) => key === storageKey && this.update(readSettings(preferences)))
  }

  change(values: Partial<WordPlayerSettings>) {
    this.update(values)
    this.preferences.setJson(storageKey, this.state)
  }
}
