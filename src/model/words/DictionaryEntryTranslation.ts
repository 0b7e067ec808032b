import { type JsonObject, readInteger, readRequired, readText } from '#/base/json'
import { readSentenceLists, type SentenceLists } from './WordSentenceEntry'

/** A dictionary entry in one of the learners' languages. */
export interface DictionaryEntryTranslation extends SentenceLists {
  readonly dictId: string
  readonly description: string | null
  readonly updateTime: number | null
}

export const DictionaryEntryTranslation = {
  fromJson: (json: JsonObject): DictionaryEntryTranslation => ({
    dictId: readRequired(readText, json, 'dictId'),
    description: readText(json, 'description'),
    ...readSentenceLists(json),
    updateTime: readInteger(json, 'updateTime'),
  }),
}
