/** What a learner writes, and what is right instead: groups as "$1", or a function of all groups. */
export type Mistake = readonly [
  wrong: RegExp,
  right: string | ((all: string, ...groups: string[]) => string),
  reason: string,
  /** Somewhere in the sentence, this makes the words right, or makes it uncertain what was meant. */
  unless?: RegExp,
]

/** A pattern out of the classes of words; capitals don't matter. */
export const re = (parts: TemplateStringsArray, ...classes: readonly string[]) =>
  new RegExp(String.raw(parts, ...classes), 'gi')
