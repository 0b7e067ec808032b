import type { SearchRow } from '#/data/databases/dictionary/WordTable'

/** A word as lists show it, with a short definition in the learner's language. */
export interface Word extends SearchRow {
  /** The more common a word is, the higher. */
  readonly frq?: number
}
