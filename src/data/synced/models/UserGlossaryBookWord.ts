import { string } from 'valibot'
import { newId, newTime } from '#/data/synced/fields'
import { type RecordOf, SyncedModel } from '#/data/synced/SyncedModel'

/** A word in one of a learner's own collections. */
export type UserGlossaryBookWord = RecordOf<typeof UserGlossaryBookWord>
export const UserGlossaryBookWord = new SyncedModel(
  'UserGlossaryBookWord',
  'user_glossary_book_words',
  {
    id: newId,
    userGlossaryBookId: string(),
    userId: string(),
    word: string(),
    /** Orders the words of a book. */
    createdAt: newTime,
  },
  { identity: ['userGlossaryBookId', 'word'], indexes: ['userGlossaryBookId', 'userId', 'word'] },
)
