import { fallback, nullish, picklist } from 'valibot'

/** The choices of a setting in the order of its slider, as they are stored, and how the learner reads them. */
export interface OptionTable {
  readonly options: readonly string[]
  readonly label: (option: string) => string
}

export const speedMultiplierOptions = {
  options: ['0.6', '0.7', '0.8', '0.9', '1', '1.25', '1.5', '1.8', '2'],
  label: (speed: string) => `${speed}x`,
} satisfies OptionTable

/** How often each word or sentence is heard. "-1" repeats it until the learner goes on. */
export const loopCountOptions = {
  options: ['1', '2', '3', '-1'],
  label: (count: string) => (count === '-1' ? '∞' : count),
} satisfies OptionTable

/** The silence after each word or sentence, in seconds. */
export const intervalOptions = {
  options: ['0', '1', '3', '5', '10'],
  label: (seconds: string) => `${seconds}s`,
} satisfies OptionTable

/** After how many minutes the player stops by itself; stored by their position. The last one is never. */
export const timerCloseOptions = [15, 30, 45, 60, 90, Number.POSITIVE_INFINITY] as const
const never = timerCloseOptions.length - 1

/** An option that the table no longer knows counts as its first. */
export const optionOf = ({ options }: OptionTable, usual: string) =>
  nullish(fallback(picklist(options), options[0] ?? usual), usual)

export const timeCloseOption = nullish(fallback(picklist(Array.from(timerCloseOptions.keys())), never), never)

/** What the reading itself depends on. */
export interface ReadingSettings {
  readonly loopCount: string
  readonly interval: string
  readonly timeClose: number
  /** Ends after each item, which is read once. */
  readonly isSingle?: boolean
}
