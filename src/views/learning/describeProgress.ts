import type { Sprintf } from '#/i18n/AppLocalizations'
import type { LearningProgress } from '#/model/learning/DayTasks'

/** Says how far a day is begun. A new word takes several answers, so the words that are left don't tell it. */
export function describeProgress(
  { totalSteps, completedSteps }: Pick<LearningProgress, 'totalSteps' | 'completedSteps'>,
  sprintf: Sprintf,
): string | undefined {
  const percent = Math.floor((completedSteps / Math.max(1, totalSteps)) * 100)
  return percent > 0 && percent < 100 ? sprintf('%s done', `${percent}%`) : undefined
}
