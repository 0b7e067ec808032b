import { nullish, string } from 'valibot'
import { maybe } from '#/base/schema'
import { maybeTime, newId, newTime } from '#/data/synced/fields'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** A test of words that a learner should know by now. Only procedures of the backend change it. */
export type WordAssessmentSession = RecordOf<typeof WordAssessmentSession>
export const WordAssessmentSession = new PulledModel(
  'WordAssessmentSession',
  'word_assessment_sessions',
  {
    id: newId,
    userId: string(),
    userGlossaryBookId: maybe(string()),
    /** The learning session after which it was started. */
    sourceCompletionLogId: maybe(string()),
    /** The learner's own day, such as "2027-01-31". */
    assessmentDate: string(),
    /** "app" or "paper". */
    mode: nullish(string(), 'app'),
    /** "in_progress" or "completed". */
    status: nullish(string(), 'in_progress'),
    startedAt: newTime,
    completedAt: maybeTime,
  },
  { indexes: ['userId', 'assessmentDate'], uniqueIndexes: [['userId', 'sourceCompletionLogId', 'mode']] },
)
