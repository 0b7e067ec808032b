import { answersToLearn } from './applyAnswer'
import type { TaskType } from './LearningStatus'

/** A word of the day, and whether it is done. */
export interface TodayLearningWordItem {
  readonly word: string
  readonly type: TaskType
  readonly status: 'todo' | 'done'
  /** How often a new word was known so far. */
  readonly correctCount: number
}

export interface LearningProgress {
  readonly totalLearn: number
  readonly totalReview: number
  readonly completedLearn: number
  readonly completedReview: number
  /** Right answers that the day takes, and those that were given: they also tell of words that aren't done yet. */
  readonly totalSteps: number
  readonly completedSteps: number
}

const isSame = (one: TodayLearningWordItem, other: TodayLearningWordItem) =>
  one.word === other.word && one.type === other.type

const stepsOf = ({ type }: TodayLearningWordItem) => (type === 'learn' ? answersToLearn : 1)

function completedStepsOf(task: TodayLearningWordItem): number {
  if (task.status === 'done') return stepsOf(task)
  return task.type === 'learn' ? Math.min(task.correctCount, answersToLearn - 1) : 0
}

function progressOf(tasks: readonly TodayLearningWordItem[]): LearningProgress {
  const count = (type: TaskType, isDone = false) =>
    tasks.filter((task) => task.type === type && (!isDone || task.status === 'done')).length
  return {
    totalLearn: count('learn'),
    totalReview: count('review'),
    completedLearn: count('learn', true),
    completedReview: count('review', true),
    totalSteps: tasks.reduce((sum, task) => sum + stepsOf(task), 0),
    completedSteps: tasks.reduce((sum, task) => sum + completedStepsOf(task), 0),
  }
}

/** The words of a day in the order in which they are asked, done ones included. None when the day is finished. */
export class DayTasks {
  readonly progress: LearningProgress

  constructor(readonly all: readonly TodayLearningWordItem[] = []) {
    this.progress = progressOf(all)
  }

  /** Those that are left. */
  get pending(): readonly TodayLearningWordItem[] {
    return this.all.filter(({ status }) => status === 'todo')
  }

  /** The next word to ask. One that isn't done comes round again after all others. */
  next(after?: TodayLearningWordItem): TodayLearningWordItem | undefined {
    const at = this.#placeOf(after)
    return [...this.all.slice(at + 1), ...this.all.slice(0, at + 1)].find(({ status }) => status === 'todo')
  }

  /** The words that come after this one, to fetch their sounds ahead. */
  coming(after: TodayLearningWordItem | undefined, count: number): readonly string[] {
    const next = this.all.slice(this.#placeOf(after) + 1).filter(({ status }) => status === 'todo')
    return next.slice(0, Math.max(count, 0)).map(({ word }) => word)
  }

  /** The same day with one of its words as it is now. */
  mark(task: TodayLearningWordItem): DayTasks {
    return new DayTasks(this.all.map((other) => (isSame(other, task) ? task : other)))
  }

  #placeOf(task: TodayLearningWordItem | undefined): number {
    return task ? this.all.findIndex((other) => isSame(other, task)) : -1
  }
}
