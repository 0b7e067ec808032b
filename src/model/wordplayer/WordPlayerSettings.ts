import { boolean, type InferOutput, nullish } from 'valibot'
import { record } from '#/base/schema'
import {
  intervalOptions,
  loopCountOptions,
  optionOf,
  speedMultiplierOptions,
  timeCloseOption,
} from '#/model/reading/readingSettings'

/** How the player reads words, and what the learner sees of them. */
export type WordPlayerSettings = InferOutput<typeof wordPlayerSettingsSchema>
export const wordPlayerSettingsSchema = record({
  speedMultiplier: optionOf(speedMultiplierOptions, '1'),
  loopCount: optionOf(loopCountOptions, '1'),
  interval: optionOf(intervalOptions, '0'),
  timeClose: timeCloseOption,
  spellWordEnable: nullish(boolean(), true),
  readExplainEnable: nullish(boolean(), true),
  readSentenceEnable: nullish(boolean(), true),
  showTranslation: nullish(boolean(), true),
  showPhonetic: nullish(boolean(), true),
})
