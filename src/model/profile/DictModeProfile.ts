import { type JsonObject, readText } from '#/base/json'
import type { TextKey } from '#/i18n/AppLocalizations'

/** How the dictionary explains and speaks. */
export interface DictModeProfile {
  /** The language of its translations, for example "zh_CN". */
  readonly dbLanguage: string
  /** "male", "female" or, for the device's own speech, "LocalPronunciationMode". */
  readonly pronunciationMode: string
}

export const DictModeProfile = {
  fromJson: (json: JsonObject): DictModeProfile => ({
    dbLanguage: readText(json, 'dbLanguage') ?? 'en_US',
    pronunciationMode: readText(json, 'pronunciationMode') ?? 'female',
  }),
}

/** The voices on offer, in their order. */
export const pronunciationModes = { male: 'Male Voice', female: 'Female Voice' } as const satisfies Record<
  string,
  TextKey
>
