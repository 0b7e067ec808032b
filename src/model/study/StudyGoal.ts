import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { Preferences } from '#/platform/Preferences'

const key = 'daily_study_goal_minutes'

/** How long the learner wants to study each day. */
export class StudyGoal extends Store<{ readonly minutes: number }> {
  static make = ({ get }: Services) => new StudyGoal(get(Preferences))

  /** What can be chosen, in minutes. */
  static readonly options: readonly number[] = [5, 10, 15, 20, 30, 45, 60, 90, 120, 180]

  constructor(private readonly preferences: Pick<Preferences, 'getNumber' | 'setJson'>) {
    const minutes = preferences.getNumber(key) ?? 0
    super({ minutes: StudyGoal.options.includes(minutes) ? minutes : 5 })
  }

  choose(minutes: number) {
    this.preferences.setJson(key, minutes)
    this.update({ minutes })
  }
}
