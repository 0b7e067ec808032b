import { isJsonObject, type JsonObject } from '#/base/json'
import type { Preferences } from '#/platform/Preferences'

/** More than anybody goes back to. A list that has changed is another one, so each would leave its note for ever. */
const most = 300

/** What is noted under a name among the preferences, by its keys. */
export function readNotes(preferences: Pick<Preferences, 'getJson'>, name: string): JsonObject {
  const stored = preferences.getJson(name)
  return isJsonObject(stored) ? stored : {}
}

/** Adds one, and keeps the latest. They are read anew each time, so that nothing that another tab has noted is lost. */
export function noteLatest(
  preferences: Pick<Preferences, 'getJson' | 'setJson'>,
  name: string,
  key: string,
  value: unknown,
) {
  const { [key]: _, ...others } = readNotes(preferences, name)
  const latest = Object.entries(others).slice(1 - most)
  preferences.setJson(name, Object.fromEntries([...latest, [key, value]]))
}
