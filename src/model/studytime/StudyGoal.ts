import type { Services } from '#/base/Services'
import { StoredSettings } from '#/model/settings/StoredSettings'
import { Preferences } from '#/platform/Preferences'

/** What can be chosen, in minutes. */
const options: readonly number[] = [5, 10, 15, 20, 30, 45, 60, 90, 120, 180]

const settings = { minutes: { key: 'daily_study_goal_minutes', usual: 5, options } }

/** How long the learner wants to study each day. */
export class StudyGoal extends StoredSettings<typeof settings> {
  static make = ({ get }: Services) => new StudyGoal(get(Preferences))

  static readonly options = options

  constructor(preferences: Preferences) {
    super(preferences, settings)
  }

  choose(minutes: number) {
    this.change({ minutes })
  }
}
