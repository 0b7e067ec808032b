import { type JsonObject, readObjects, readText } from '#/base/json'

/** A sentence, phrase or word that goes with a dictionary entry. Its short names are those of the stored texts. */
export interface WordSentenceEntry {
  /** Names its recording. */
  readonly i: string | null
  /** The English text. */
  readonly s: string | null
  /** A note, shown small under the text. */
  readonly q: string | null
  /** The translation, when the dictionary's language has any. */
  readonly t: string | null
}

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

export const readSentenceLists = (json: JsonObject): SentenceLists =>
  mapSentenceLists((list) =>
    (readObjects(json, list) ?? []).map((sentence) => ({
      i: readText(sentence, 'i'),
      s: readText(sentence, 's'),
      q: readText(sentence, 'q'),
      t: readText(sentence, 't'),
    })),
  )
