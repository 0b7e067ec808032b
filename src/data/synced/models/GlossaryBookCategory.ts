import { string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** A category of the catalogue of word books. */
export type GlossaryBookCategory = RecordOf<typeof GlossaryBookCategory>
export const GlossaryBookCategory = new PulledModel('GlossaryBookCategory', 'view_glossary_book_categories', {
  id: wholeNumber,
  name: string(),
  /** The dictionary language that it is for, or "all". */
  lang: string(),
  /** Null for a category at the top. */
  parentId: maybe(wholeNumber),
  sort: maybe(wholeNumber),
})
