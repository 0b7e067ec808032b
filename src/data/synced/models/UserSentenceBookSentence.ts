import { string } from 'valibot'
import { maybe } from '#/base/schema'
import { newId, newTime } from '#/data/synced/fields'
import { type RecordOf, SyncedModel } from '#/data/synced/SyncedModel'

/** A sentence that a learner keeps, and where it came from. */
export type UserSentenceBookSentence = RecordOf<typeof UserSentenceBookSentence>
export const UserSentenceBookSentence = new SyncedModel(
  'UserSentenceBookSentence',
  'user_sentence_book_sentences',
  {
    id: newId,
    userId: string(),
    userSentenceBookId: string(),
    sentence: string(),
    translation: maybe(string()),
    audioUrl: maybe(string()),
    /** "article", "word_example", "ai_coach" or "manual". */
    sourceType: maybe(string()),
    sourceId: maybe(string()),
    /** The place in the source as JSON. */
    sourcePosition: maybe(string()),
    sourceTitle: maybe(string()),
    notes: maybe(string()),
    createdAt: newTime,
    updatedAt: newTime,
  },
  { indexes: ['userId', 'userSentenceBookId'] },
)
