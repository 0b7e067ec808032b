import type { WordFetchOrder } from '#/model/settings/StudySettingsService'

interface BookWord {
  readonly word: string
  /** When it was added, as a text by which words can be sorted. */
  readonly addTime: string
}

const compare = (one: string, other: string) => (one < other ? -1 : one > other ? 1 : 0)

/**
 * The words of a book in the order in which the learner wants new ones.
 *
 * @param frequencies how common they are, by the words in lower case; only "frequency" needs it.
 * @param mix puts them into a random order.
 */
export function inFetchOrder<Word extends BookWord>(
  words: readonly Word[],
  order: WordFetchOrder,
  frequencies: ReadonlyMap<string, number>,
  mix: (words: readonly Word[]) => readonly Word[],
): readonly Word[] {
  const frequency = ({ word }: Word) => frequencies.get(word.trim().toLowerCase()) ?? 0
  switch (order) {
    case 'sequential':
      return words.toSorted((one, other) => compare(one.addTime, other.addTime))
    case 'reverse':
      return words.toSorted((one, other) => compare(other.addTime, one.addTime))
    case 'alphabetical':
      return words.toSorted((one, other) => compare(one.word.toLowerCase(), other.word.toLowerCase()))
    case 'frequency':
      return words.toSorted((one, other) => frequency(other) - frequency(one))
    case 'random':
      return mix(words)
  }
}
