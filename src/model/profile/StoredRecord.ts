import { type GenericSchema, parse } from 'valibot'
import { isJsonObject } from '#/base/json'
import { logWarning } from '#/base/log'
import { Store } from '#/base/Store'
import { read } from '#/base/schema'
import type { Preferences } from '#/platform/Preferences'

/**
 * Settings of the learner that are kept together, as one record among the preferences. They follow whoever else writes
 * there: another tab, say.
 */
export class StoredRecord<Values extends object> extends Store<Values> {
  constructor(
    private readonly preferences: Preferences,
    private readonly key: string,
    /** Reads an empty record as what is usual. */
    schema: GenericSchema<unknown, Values>,
  ) {
    const readStored = () => {
      const stored = read(schema, preferences.getJson(key) ?? {})
      if (stored.ok) return stored.value
      logWarning(`${key} is unreadable: ${stored.error}`)
      return parse(schema, {})
    }
    super(readStored())
    preferences.onChange((changed) => changed === key && this.update(readStored()))
  }

  change(values: Partial<Values>) {
    this.update(values)
    const stored = this.preferences.getJson(this.key)
    const others = isJsonObject(stored) ? stored : {} // what only another version of the app knows stays
    this.preferences.setJson(this.key, { ...others, ...this.state })
  }
}
