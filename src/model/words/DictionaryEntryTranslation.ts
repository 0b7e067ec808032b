import { type InferOutput, parse, string } from 'valibot'
import type { JsonObject } from '#/base/json'
import { maybe, record, wholeNumber } from '#/base/schema'
import { sentenceListEntries } from './WordSentenceEntry'

/** A dictionary entry in one of the learners' languages. */
export type DictionaryEntryTranslation = InferOutput<typeof translationSchema>
const translationSchema = record({
  dictId: string(),
  description: maybe(string()),
  ...sentenceListEntries,
  updateTime: maybe(wholeNumber),
})

export const DictionaryEntryTranslation = {
  fromJson: (json: JsonObject): DictionaryEntryTranslation => parse(translationSchema, json),
}
