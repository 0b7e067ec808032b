import { string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** A word book of the catalogue. */
export type GlossaryBook = RecordOf<typeof GlossaryBook>
export const GlossaryBook = new PulledModel('GlossaryBook', 'view_glossary_book_list', {
  id: string(),
  /** The dictionary language that it is for, or "all". */
  lang: string(),
  name: string(),
  description: maybe(string()),
  coverUrl: maybe(string()),
  wordCount: wholeNumber,
  /** Where its words can be fetched, if it has any. */
  filePath: maybe(string()),
  createdAt: string(),
  updatedAt: maybe(string()),
  categoryId: wholeNumber,
  sort: maybe(wholeNumber),
})
