import { string } from 'valibot'
import { jsonText } from '#/data/synced/fields'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** What a question about a word lets choose from. */
export type GlossaryWordOptions = RecordOf<typeof GlossaryWordOptions>
export const GlossaryWordOptions = new PulledModel(
  'GlossaryWordOptions',
  'view_glossary_word_options',
  {
    id: string(),
    word: string(),
    /** The language of the definitions, or "all". */
    lang: string(),
    /** A list of words with definitions, one of them correct, as JSON. */
    options: jsonText,
    createdAt: string(),
    updatedAt: string(),
  },
  { indexes: ['word', 'lang'] },
)
