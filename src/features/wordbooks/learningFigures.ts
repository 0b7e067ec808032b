import { boolean, type InferOutput, string } from 'valibot'
import type { Clock } from '#/base/Clock'
import { maybe, read, record, wholeNumber } from '#/base/schema'
import type { LearningDay } from '#/model/learning/LearningDay'
import type { Preferences } from '#/platform/Preferences'

const figures = {
  book: record({
    id: string(),
    name: maybe(string()),
    isDefault: boolean(),
    type: string(),
    glossaryBookId: string(),
    coverUrl: maybe(string()),
  }),
  reviewingCount: wholeNumber,
  masteredCount: wholeNumber,
  unseenCount: wholeNumber,
  totalCount: wholeNumber,
  /** What is left of today's words and, once they are done, all reviews that still wait. */
  learnCount: wholeNumber,
  reviewCount: wholeNumber,
  /** Right answers that the day takes, and those that were given. */
  totalSteps: wholeNumber,
  completedSteps: wholeNumber,
}
const keptSchema = record({ ...figures, cachedAt: wholeNumber })

/** What the card of the learning book tells. */
export type LearningFigures = Omit<InferOutput<typeof keptSchema>, 'cachedAt'>

/** Nothing until they are worked out. */
export function getLearningFigures(state: LearningDay['state']): LearningFigures | undefined {
  const { status, currentGlossaryBook: book, bookLearningStats: stats } = state
  if (status !== 'ready' || !book) return undefined
  const { progress } = state.tasks
  return {
    book,
    reviewingCount: stats.reviewingCount,
    masteredCount: stats.doneCount + stats.familiarCount,
    unseenCount: stats.unseenCount,
    totalCount: stats.totalWords,
    learnCount: progress.totalLearn - progress.completedLearn,
    reviewCount: state.tasks.next() ? progress.totalReview - progress.completedReview : stats.dueReviewCount,
    totalSteps: progress.totalSteps,
    completedSteps: progress.completedSteps,
  }
}

/** Half an hour, to the minute. */
const usableMs = 31 * 60 * 1000

/** The figures that the card showed last, for the moment in which the new ones are worked out. */
export class LastLearningFigures {
  constructor(
    private readonly preferences: Pick<Preferences, 'getJson' | 'setJson'>,
    private readonly clock: Pick<Clock, 'now'>,
  ) {}

  load(userId: string): LearningFigures | undefined {
    const kept = read(keptSchema, this.preferences.getJson(keyOf(userId)))
    return kept.ok && this.clock.now() - kept.value.cachedAt < usableMs ? kept.value : undefined
  }

  save(userId: string, figures: LearningFigures) {
    this.preferences.setJson(keyOf(userId), { ...figures, cachedAt: this.clock.now() })
  }
}

const keyOf = (userId: string) => `glossary_stats_card_${userId}`
