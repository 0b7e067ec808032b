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

/** The words that are to be reviewed, whichever book they are in. */
export function findDueWords(
  words: readonly GlossaryWord[],
  statuses: ReadonlyMap<string, UserWordLearningStatus>,
  otherWords: ReadonlySet<string>,
  now: number,
): readonly string[] {
  const isDueNow = (status?: UserWordLearningStatus) => status?.learningStatus === 'reviewing' && isDue(status, now)
  return [...new Set([...words.map(({ word }) => word), ...otherWords])].filter((word) => isDueNow(statuses.get(word)))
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
  return {
    unseenCount: count('unseen'),
    reviewingCount: count('reviewing'),
    doneCount: count('done'),
    familiarCount: count('familiar'),
    totalWords: words.length,
    dueReviewCount: findDueWords(words, statuses, otherWords, now).length,
  }
}
