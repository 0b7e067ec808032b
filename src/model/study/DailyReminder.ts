import type { Services } from '#/base/Services'
import { Store } from '#/base/Store'
import { AppLocalizations } from '#/i18n/AppLocalizations'
import { Preferences } from '#/platform/Preferences'
import { Reminders } from '#/platform/Reminders'
import { StudyReports } from './StudyReports'
import { StudyRepository } from './StudyRepository'

const id = 'study_daily_reminder'
const dayMs = 24 * 60 * 60 * 1000

interface State {
  readonly isEnabled: boolean
  readonly hour: number
  readonly minute: number
}

/** Reminds the learner once a day of the goal, unless the day has reached it. */
export class DailyReminder extends Store<State> {
  static make = ({ get }: Services) =>
    new DailyReminder(get(Reminders), get(StudyRepository), get(StudyReports), get(AppLocalizations), get(Preferences))

  constructor(
    private readonly reminders: Reminders,
    private readonly repository: Pick<StudyRepository, 'today' | 'getDaily'>,
    reports: Pick<StudyReports, 'subscribe'>,
    private readonly localizations: Pick<AppLocalizations, 'state'>,
    private readonly preferences: Pick<Preferences, 'getBoolean' | 'getNumber' | 'setJson'>,
  ) {
    super({
      isEnabled: reminders.isAllowed && preferences.getBoolean('daily_reminder_enabled') === true,
      hour: preferences.getNumber('daily_reminder_hour') ?? 20,
      minute: preferences.getNumber('daily_reminder_minute') ?? 0,
    })
    reports.subscribe(() => void this.#skipReachedDay())
  }

  /** Takes up the reminder at the start of the app. */
  async start(): Promise<void> {
    if (!this.state.isEnabled) return this.reminders.cancel(id)
    await this.#schedule()
    await this.#skipReachedDay()
  }

  /** False when the learner doesn't let the app notify. The reminder then stays off. */
  async enable(isEnabled: boolean): Promise<boolean> {
    if (isEnabled && !(await this.reminders.requestPermission())) return false
    this.preferences.setJson('daily_reminder_enabled', isEnabled)
    this.update({ isEnabled })
    await this.start()
    return true
  }

  async setTime(hour: number, minute: number): Promise<void> {
    this.preferences.setJson('daily_reminder_hour', hour)
    this.preferences.setJson('daily_reminder_minute', minute)
    this.update({ hour, minute })
    await this.start()
  }

  #schedule() {
    const { hour, minute } = this.state
    const { sprintf } = this.localizations.state
    const title = sprintf('Study Check-in Reminder')
    const text = sprintf('You have not completed your study goal today. Come and check in!')
    return this.reminders.schedule({ id, hour, minute, title, text }, async () => !(await this.#isReached()))
  }

  async #isReached(): Promise<boolean> {
    const { today } = this.repository
    return (await this.repository.getDaily(today, today))?.[0]?.isCheckinSuccess ?? false
  }

  async #skipReachedDay() {
    // In China a study day ends at eight in the morning: what was done last night doesn't answer for tonight.
    const endOfDay = Date.parse(this.repository.today) + dayMs
    if (this.state.isEnabled && (await this.#isReached())) await this.reminders.skipUntil(id, endOfDay)
  }
}
