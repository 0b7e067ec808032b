import type { UserWordLearningStatus } from '#/data/synced/models/UserWordLearningStatus'
import type { GlossaryWord } from '#/model/words/GlossaryWord'
import { isDue, type LearningStatus } from './LearningStatus'

/** How far the learner is with the words of a book. */
export interface GlossaryBookLearningStats {
  readonly unseenCount: number
  readonly reviewingCount: number
  readonly doneCount: number
  readonly familiarCount: number
  readonly totalWords: number
  /** Also in the learner's other books. */
  readonly dueReviewCount: number
}

/**
 * @param statuses by their words; a word without one is unseen.
 * @param otherWords those of other books that are reviewed as well.
 */
export function countWords(
  words: readonly GlossaryWord[],
  statuses: ReadonlyMap<string, UserWordLearningStatus>,
  otherWords: ReadonlySet<string>,
  now: number,
): GlossaryBookLearningStats {
  const all = words.map(({ word }) => statuses.get(word))
  const count = (wanted: LearningStatus) =>
    all.filter((status) => (status?.learningStatus ?? 'unseen') === wanted).length
  const toReview = [...new Set([...words.map(({ word }) => word), ...otherWords])].map((word) => statuses.get(word))
  return {
    unseenCount: count('unseen'),
    reviewingCount: count('reviewing'),
    doneCount: count('done'),
    familiarCount: count('familiar'),
    totalWords: words.length,
    dueReviewCount: toReview.filter((status) => status?.learningStatus === 'reviewing' && isDue(status, now)).length,
  }
}
