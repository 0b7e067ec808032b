/*
 * Declares the model of sentence collections, which the app both reads from the backend and writes
 * to it.
 */
import { boolean, nullish, string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { newId, newTime } from '#/data/synced/fields'
import { type RecordOf, SyncedModel } from '#/data/synced/SyncedModel'

/** A learner's collection of sentences. */
export type UserSentenceBook = RecordOf<typeof UserSentenceBook>
/**
 * Without an `identity` the backend matches on `user_id` and `id`, so an equal name under another
 * id isn't the same book.
 */
export const UserSentenceBook = new SyncedModel(
  'UserSentenceBook',
  'user_sentence_books',
  {
    id: newId,
    userId: string(),
    name: string(),
    description: maybe(string()),
    coverUrl: maybe(string()),
    isDefault: boolean(),
    sentenceCount: maybe(wholeNumber),
    status: nullish(string(), 'NORMAL'),
    createdAt: newTime,
    updatedAt: newTime,
  },
  { indexes: ['userId'] },
)
