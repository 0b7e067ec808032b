import { string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { newId, newTime } from '#/data/synced/fields'
import { type RecordOf, SyncedModel } from '#/data/synced/SyncedModel'

/** One answer that a learner gave. */
export type UserWordLearningLog = RecordOf<typeof UserWordLearningLog>
export const UserWordLearningLog = new SyncedModel('UserWordLearningLog', 'user_word_learning_log', {
  id: newId,
  userId: string(),
  word: string(),
  /** 1 forgotten, 2 partly known, 3 correct. */
  learningResult: wholeNumber,
  /** 1 for a new word, 2 for a review. */
  learningType: wholeNumber,
  responseTimeMs: maybe(wholeNumber),
  statusBefore: string(),
  statusAfter: string(),
  learningAt: newTime,
  userGlossaryBookId: maybe(string()),
})
