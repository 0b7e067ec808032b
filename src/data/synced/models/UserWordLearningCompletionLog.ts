import { string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** A learning session: one batch of a day's words. The backend opens and closes it. */
export type UserWordLearningCompletionLog = RecordOf<typeof UserWordLearningCompletionLog>
export const UserWordLearningCompletionLog = new PulledModel(
  'UserWordLearningCompletionLog',
  'user_word_learning_completion_log',
  {
    id: string(),
    userId: string(),
    learningDuration: wholeNumber,
    /** Its words as JSON, each with "word", "type" and "errors". */
    content: string(),
    userGlossaryBookId: maybe(string()),
    createdAt: string(),
    startTime: maybe(string()),
    endTime: maybe(string()),
    /** "IN_PROGRESS" or "DONE". */
    status: string(),
  },
  { indexes: ['userId', 'createdAt'] },
)
