import type { LearningMode } from '#/model/settings/StudySettingsService'
import type { TaskType } from './LearningStatus'

/** How a word is asked: "do you know it?", a choice of definitions, or letter by letter. */
export type AnswerMode = 'traditional' | 'multipleChoice' | 'typing'

interface Showing {
  readonly type: TaskType
  /** Right answers to the word so far. */
  readonly correctCount: number
  /** The learner has called the word familiar, and now has to prove it. */
  readonly isVerification: boolean
}

/** The first questions to a word are always asked the same way; later ones bring variety. @param random between 0 and 1. */
export function chooseAnswerMode(
  learningMode: LearningMode,
  { type, correctCount, isVerification }: Showing,
  random: () => number,
): AnswerMode {
  const oneOf = (...modes: AnswerMode[]) => modes[Math.floor(random() * modes.length)] ?? 'traditional'
  if (learningMode === 'typing') return 'typing'
  if (isVerification) return learningMode === 'normal' ? 'multipleChoice' : 'typing'
  if (correctCount === 0) return type === 'learn' ? 'traditional' : 'multipleChoice'
  if (learningMode === 'rich')
    return type === 'learn' ? oneOf('multipleChoice', 'typing') : oneOf('traditional', 'multipleChoice', 'typing')
  return type === 'learn' && correctCount === 1 ? 'multipleChoice' : oneOf('traditional', 'multipleChoice')
}
