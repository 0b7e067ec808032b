import { boolean, nullish, string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { newId, newTime } from '#/data/synced/fields'
import { type RecordOf, SyncedModel } from '#/data/synced/SyncedModel'

/** A learner's word book: a collection of their own, or their copy of a book of the catalogue. */
export type UserGlossaryBook = RecordOf<typeof UserGlossaryBook>
export const UserGlossaryBook = new SyncedModel(
  'UserGlossaryBook',
  'user_glossary_books',
  {
    id: newId,
    userId: string(),
    name: maybe(string()),
    description: maybe(string()),
    coverUrl: maybe(string()),
    /** The book of the catalogue. A collection has an id here that belongs to no other book. */
    glossaryBookId: string(),
    isDefault: boolean(),
    status: nullish(string(), 'NORMAL'),
    /** "user" for a collection, "system" for a copy. */
    type: string(),
    createdAt: newTime,
    updatedAt: newTime,
    /** Where the words of a copy can be fetched. */
    filePath: maybe(string()),
    /** Only copies have it. */
    wordCount: maybe(wholeNumber),
  },
  { localFields: ['filePath'], identity: ['glossaryBookId'] },
)
