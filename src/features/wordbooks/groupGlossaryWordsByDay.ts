import type { GlossaryWord } from '#/model/words/GlossaryWord'

export interface WordsOfDay {
  /** Its midnight, by the learner's clock. */
  readonly day: number
  readonly words: readonly GlossaryWord[]
}

const timeOf = ({ addTime }: GlossaryWord) => Date.parse(addTime)

export const sortNewestFirst = (words: readonly GlossaryWord[]): readonly GlossaryWord[] =>
  words.toSorted((one, other) => timeOf(other) - timeOf(one))

/** The words by the day on which they were added, the newest day first. Within a day they keep their order. */
export function groupGlossaryWordsByDay(words: readonly GlossaryWord[]): readonly WordsOfDay[] {
  const days = new Map<number, GlossaryWord[]>()
  for (const word of words) {
    const day = new Date(timeOf(word)).setHours(0, 0, 0, 0)
    const others = days.get(day)
    if (others) others.push(word)
    else days.set(day, [word])
  }
  return [...days].map(([day, words]) => ({ day, words })).sort((one, other) => other.day - one.day)
}
