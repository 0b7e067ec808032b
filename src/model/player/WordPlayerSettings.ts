import { boolean, fallback, type InferOutput, nullish, picklist } from 'valibot'
import { record } from '#/base/schema'

/** The choices of a setting in the order of its slider, as they are stored, and how the learner reads them. */
export interface OptionTable {
  readonly options: readonly string[]
  readonly label: (option: string) => string
}

export const speedMultiplierOptions = {
  options: ['0.6', '0.7', '0.8', '0.9', '1', '1.25', '1.5', '1.8', '2'],
  label: (speed: string) => `${speed}x`,
} satisfies OptionTable

/** How often each word is heard. "-1" repeats it until the learner goes on. */
export const loopCountOptions = {
  options: ['1', '2', '3', '-1'],
  label: (count: string) => (count === '-1' ? '∞' : count),
} satisfies OptionTable

/** The silence after each word, in seconds. */
export const intervalOptions = {
  options: ['0', '1', '3', '5', '10'],
  label: (seconds: string) => `${seconds}s`,
} satisfies OptionTable

/** After how many minutes the player stops by itself; stored by their position. The last one is never. */
export const timerCloseOptions = [15, 30, 45, 60, 90, Number.POSITIVE_INFINITY] as const
const never = timerCloseOptions.length - 1

/** An option that the table no longer knows counts as its first. */
const optionOf = ({ options }: OptionTable, usual: string) =>
  nullish(fallback(picklist(options), options[0] ?? usual), usual)

/** How the player reads words, and what the learner sees of them. */
export type WordPlayerSettings = InferOutput<typeof wordPlayerSettingsSchema>
export const wordPlayerSettingsSchema = record({
  speedMultiplier: optionOf(speedMultiplierOptions, '1'),
  loopCount: optionOf(loopCountOptions, '1'),
  interval: optionOf(intervalOptions, '0'),
  timeClose: nullish(fallback(picklist(Array.from(timerCloseOptions.keys())), never), never),
  spellWordEnable: nullish(boolean(), true),
  readExplainEnable: nullish(boolean(), true),
  readSentenceEnable: nullish(boolean(), true),
  showTranslation: nullish(boolean(), true),
  showPhonetic: nullish(boolean(), true),
})
