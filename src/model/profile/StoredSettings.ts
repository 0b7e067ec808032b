import { Store } from '#/base/Store'
import type { Preferences } from '#/platform/Preferences'

type Value = string | number | boolean

/** Where a setting is kept, and what it is until the learner chooses. */
export interface Setting<Kind extends Value> {
  readonly key: string
  readonly usual: Kind
  /** The choices, where there are only some. Anything else that is stored counts as none. */
  readonly options?: readonly Kind[]
  /** Stands before the name of a choice where it is stored. */
  readonly prefix?: string
}

export type Settings = Readonly<Record<string, Setting<Value>>>

// A literal type such as `true` or `20` is one value only, but any other of its kind may be chosen.
type Chosen<One> = One extends { readonly options: readonly (infer Option)[] }
  ? Option
  : One extends { readonly usual: boolean }
    ? boolean
    : One extends { readonly usual: number }
      ? number
      : string

export type ValuesOf<All extends Settings> = { readonly [Name in keyof All]: Chosen<All[Name]> }

/** The learner's choice or, without one, what is usual. */
export function readSetting<One extends Setting<Value>>(
  preferences: Pick<Preferences, 'get' | 'getBoolean' | 'getNumber'>,
  setting: One,
): Chosen<One>
export function readSetting(
  preferences: Pick<Preferences, 'get' | 'getBoolean' | 'getNumber'>,
  { key, usual, options, prefix = '' }: Setting<Value>,
): Value {
  const text = preferences.get(key)
  if (text === undefined) return usual
  const value =
    typeof usual === 'boolean'
      ? preferences.getBoolean(key)
      : typeof usual === 'number'
        ? preferences.getNumber(key)
        : text.startsWith(prefix)
          ? text.slice(prefix.length)
          : undefined
  return value === undefined || (options && !options.includes(value)) ? usual : value
}

/** All settings of a table. */
export const readSettings = <All extends Settings>(preferences: Preferences, settings: All) =>
  Object.fromEntries(
    Object.entries(settings).map(([name, setting]) => [name, readSetting(preferences, setting)]),
  ) as ValuesOf<All>

/** Keeps what the learner has chosen. */
export function writeSettings<All extends Settings>(
  preferences: Preferences,
  settings: All,
  values: Partial<ValuesOf<All>>,
) {
  for (const [name, value] of Object.entries(values)) {
    const { key, prefix = '' } = settings[name] as Setting<Value>
    preferences.set(key, prefix + value)
  }
}

/**
 * Settings of the learner, declared in a table and kept among the preferences, each under a key of its own. They follow
 * whoever else writes there: another tab, or the settings that come with the account.
 */
export class StoredSettings<All extends Settings> extends Store<ValuesOf<All>> {
  constructor(
    private readonly preferences: Preferences,
    private readonly settings: All,
  ) {
    super(readSettings(preferences, settings))
    preferences.onChange((key) => {
      const changed = Object.entries(settings).filter(([, setting]) => setting.key === key)
      this.update(readSettings(preferences, Object.fromEntries(changed)) as Partial<ValuesOf<All>>)
    })
  }

  change(values: Partial<ValuesOf<All>>) {
    this.update(values) // all at once
    writeSettings(this.preferences, this.settings, values)
  }
}
