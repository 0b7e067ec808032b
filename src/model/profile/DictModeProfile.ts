import { type InferOutput, nullish, string } from 'valibot'
import { record } from '#/base/schema'
import type { TextKey } from '#/i18n/AppLocalizations'

/** How the dictionary explains and speaks. */
export type DictModeProfile = InferOutput<typeof dictModeProfileSchema>
export const dictModeProfileSchema = record({
  /** The language of its translations, for example "zh_CN". */
  dbLanguage: nullish(string(), 'en_US'),
  /** "male", "female" or, for the device's own speech, "LocalPronunciationMode". */
  pronunciationMode: nullish(string(), 'female'),
})

/** The voices on offer, in their order. */
export const pronunciationModes = { male: 'Male Voice', female: 'Female Voice' } as const satisfies Record<
  string,
  TextKey
>
