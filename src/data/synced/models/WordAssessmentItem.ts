import { boolean, nullish, optional, string } from 'valibot'
import { maybe, wholeNumber } from '#/base/schema'
import { maybeTime } from '#/data/synced/fields'
import { PulledModel, type RecordOf } from '#/data/synced/SyncedModel'

/** A word in a test. Only procedures of the backend change it. */
export type WordAssessmentItem = RecordOf<typeof WordAssessmentItem>
export const WordAssessmentItem = new PulledModel(
  'WordAssessmentItem',
  'word_assessment_items',
  {
    id: string(),
    sessionId: string(),
    userId: string(),
    word: string(),
    /** How far the learner was with the word when the test was made, and since when. */
    originalLearningStatus: string(),
    originalStatusUpdatedAt: maybeTime,
    /** "pending", "passed" or "failed". */
    result: nullish(string(), 'pending'),
    hintUsed: optional(boolean(), false),
    errorCount: optional(wholeNumber, 0),
    responseTimeMs: maybe(wholeNumber),
    assessedAt: maybeTime,
    /** When a word that wasn't known was sent back to be learned. */
    relearnAppliedAt: maybeTime,
  },
  { indexes: ['sessionId', 'userId'], uniqueIndexes: [['sessionId', 'word']] },
)
