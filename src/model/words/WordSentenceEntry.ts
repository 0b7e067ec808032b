import { type InferOutput, nullish, string } from 'valibot'
import { list, maybe, record } from '#/base/schema'

/** A sentence, phrase or word that goes with a dictionary entry. Its short names are those of the stored texts. */
export type WordSentenceEntry = InferOutput<typeof wordSentenceSchema>
const wordSentenceSchema = record({
  /** Names its recording. */
  i: maybe(string()),
  /** The English text. */
  s: maybe(string()),
  /** A note, shown small under the text. */
  q: maybe(string()),
  /** The translation, when the dictionary's language has any. */
  t: maybe(string()),
})

/** What an entry and its translation both have, in the same order. */
export interface SentenceLists {
  readonly associates: readonly WordSentenceEntry[]
  readonly phrases: readonly WordSentenceEntry[]
  readonly exampleSentences: readonly WordSentenceEntry[]
  /** Spoken by native speakers. */
  readonly nativeExampleSentences: readonly WordSentenceEntry[]
}

/** Makes the same change to each of the lists. */
export const mapSentenceLists = <Answer>(change: (list: keyof SentenceLists) => Answer) => ({
  associates: change('associates'),
  phrases: change('phrases'),
  exampleSentences: change('exampleSentences'),
  nativeExampleSentences: change('nativeExampleSentences'),
})

export const sentenceListEntries = mapSentenceLists(() => nullish(list(wordSentenceSchema), []))
